#include "Template.h"

#include <algorithm>
#include <charconv>
#include <cmath>

double Value::number() const {
    if (!isText_) return number_;
    double number = 0;
    const char* end = text_.data() + text_.size();
    if (const auto read = std::from_chars(text_.data(), end, number); read.ec != std::errc{} || read.ptr != end)
        throw PaintError("\"" + text_ + "\" is no number");
    return number;
}

std::string Value::text() const {
    if (isText_) return text_;
    char digits[40];
    const double rounded = std::round(number_ * 100) / 100;
    const auto end = std::to_chars(digits, digits + sizeof digits, rounded == 0 ? 0 : rounded).ptr;
    return {digits, end};
}

struct Expression {
    enum Kind { Constant, Name, Call, Unary, Binary, Choice } kind = Constant;
    std::string word;  // a name, a function or an operator
    Value value;
    std::vector<Expression> parts;

    Value evaluate(const Values& values, const Surroundings& around) const;
};

struct Statement {
    enum Kind { Text, Print, Let, If, For, Draw } kind = Text;
    std::string word;  // text, or the name that is set, counted or drawn
    std::vector<Expression> expressions;
    std::vector<Statement> body, otherwise;
    bool alone = false;
};

namespace {

Value calculate(std::string_view op, const Value& a, const Value& b) {
    if (op == "==") return a.text() == b.text() ? 1.0 : 0.0;
    if (op == "!=") return a.text() != b.text() ? 1.0 : 0.0;
    if (op == "+" && (a.isText() || b.isText())) return a.text() + b.text();
    const double x = a.number(), y = b.number();
    if (op == "+") return x + y;
    if (op == "-") return x - y;
    if (op == "*") return x * y;
    if (op == "/") return x / y;
    if (op == "%") return std::fmod(x, y);
    if (op == "<") return x < y ? 1.0 : 0.0;
    if (op == ">") return x > y ? 1.0 : 0.0;
    if (op == "<=") return x <= y ? 1.0 : 0.0;
    return x >= y ? 1.0 : 0.0;
}

class Reader {
public:
    explicit Reader(std::string_view text) : text_(text) {}

    Expression whole() {
        Expression result = choice();
        if (!peek().empty())
            throw PaintError("\"" + std::string(text_) + "\": unexpected \"" + std::string(peek()) + "\"");
        return result;
    }

    Expression choice() {
        Expression condition = level(0);
        if (!take("?")) return condition;
        Expression yes = choice();
        expect(":");
        return {Expression::Choice, "", {}, {std::move(condition), std::move(yes), choice()}};
    }

    bool take(std::string_view token) {
        if (peek() != token) return false;
        at_ = next_;
        return true;
    }

    void expect(std::string_view token) {
        if (!take(token)) throw PaintError("\"" + std::string(text_) + "\": \"" + std::string(token) + "\" is missing");
    }

    std::string_view word() {
        const std::string_view token = peek();
        at_ = next_;
        return token;
    }

private:
    Expression level(std::size_t depth) {
        static constexpr std::string_view operators[][6] = {
            {"||"}, {"&&"}, {"==", "!=", "<", ">", "<=", ">="}, {"+", "-"}, {"*", "/", "%"}};
        if (depth == std::size(operators)) return unary();
        Expression left = level(depth + 1);
        for (;;) {
            const std::string_view token = peek();
            bool mine = false;
            for (const auto op : operators[depth]) mine = mine || (!op.empty() && op == token);
            if (!mine) return left;
            const std::string op(word());
            left = {Expression::Binary, op, {}, {std::move(left), level(depth + 1)}};
        }
    }

    Expression unary() {
        for (const char* op : {"-", "!"})
            if (take(op)) return {Expression::Unary, op, {}, {unary()}};
        if (take("(")) {
            Expression inner = choice();
            expect(")");
            return inner;
        }
        const std::string_view token = word();
        if (token.empty()) throw PaintError("\"" + std::string(text_) + "\" ends too early");
        if (token[0] == '\'') return {Expression::Constant, "", std::string(token.substr(1, token.size() - 2)), {}};
        if (token[0] == '#') return {Expression::Constant, "", std::string(token), {}};
        if (std::isdigit(static_cast<unsigned char>(token[0])) || token[0] == '.')
            return {Expression::Constant, "", Value(std::string(token)).number(), {}};
        if (!take("(")) return {Expression::Name, std::string(token), {}, {}};
        Expression call{Expression::Call, std::string(token), {}, {}};
        while (!take(")")) {
            if (!call.parts.empty()) expect(",");
            call.parts.push_back(choice());
        }
        return call;
    }

    std::string_view peek() {
        while (at_ < text_.size() && std::isspace(static_cast<unsigned char>(text_[at_]))) ++at_;
        next_ = at_;
        if (at_ == text_.size()) return {};
        const auto isWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '#'; };
        const char first = text_[next_++];
        if (first == '\'') {
            next_ = text_.find('\'', next_);
            if (next_ == text_.npos) throw PaintError("\"" + std::string(text_) + "\": a text is not closed");
            ++next_;
        } else if (std::isdigit(static_cast<unsigned char>(first)) || first == '.') {
            while (next_ < text_.size() && (std::isdigit(static_cast<unsigned char>(text_[next_])) ||
                                            (text_[next_] == '.' && text_.substr(next_, 2) != "..")))
                ++next_;
            if (text_.substr(at_, 2) == "..") next_ = at_ + 2;
        } else if (isWord(first)) {
            while (next_ < text_.size() && isWord(text_[next_])) ++next_;
        } else if (next_ < text_.size() &&
                   (text_[next_] == '=' || (text_[next_] == first && (first == '&' || first == '|')))) {
            ++next_;
        }
        return text_.substr(at_, next_ - at_);
    }

    std::string_view text_;
    std::size_t at_ = 0, next_ = 0;
};

// Reads options such as `w=96 radius=h/2 gloss`.
std::vector<Statement> readOptions(Reader& reader) {
    std::vector<Statement> options;
    for (;;) {
        Statement option{Statement::Let, std::string(reader.word()), {}, {}, {}};
        if (option.word.empty()) return options;
        option.expressions.push_back(reader.take("=") ? reader.choice() : Expression{});
        options.push_back(std::move(option));
    }
}

// Reads statements up to the `end` or `else` of the block they stand in.
class Parser {
public:
    Parser(std::string_view source, std::vector<Statement>& options) : source_(source), options_(options) {}

    std::vector<Statement> block(std::string* closedBy) {
        std::vector<Statement> body;
        while (at_ < source_.size()) {
            const std::size_t mark = std::min(source_.find("${", at_), source_.find("<?", at_));
            if (mark > at_) {
                const std::size_t end = std::min(mark, source_.size());
                body.push_back({Statement::Text, std::string(source_.substr(at_, end - at_)), {}, {}, {}});
                at_ = end;
                continue;
            }
            const bool print = source_[mark] == '$';
            const std::size_t close = source_.find(print ? "}" : "?>", mark);
            if (close == source_.npos)
                throw PaintError("\"" + std::string(source_.substr(mark, 20)) + "…\" is not closed");
            const std::string_view inner = source_.substr(mark + 2, close - mark - 2);
            at_ = close + (print ? 1 : 2);
            if (print) {
                body.push_back({Statement::Print, "", {Reader(inner).whole()}, {}, {}});
                continue;
            }
            Reader reader(inner);
            const std::string keyword(reader.word());
            if (keyword == "end" || keyword == "else") {
                if (!closedBy) throw PaintError("<?" + keyword + "?> closes nothing");
                *closedBy = keyword;
                return body;
            }
            body.push_back(statement(keyword, reader));
        }
        if (closedBy) throw PaintError("an <?end?> is missing");
        return body;
    }

private:
    Statement statement(const std::string& keyword, Reader& reader) {
        if (keyword == "with") {
            for (Statement& option : readOptions(reader)) options_.push_back(std::move(option));
            return {};
        }
        if (keyword == "draw") {
            Statement draw{Statement::Draw, std::string(reader.word()), {}, {}, {}};
            draw.alone = reader.take("alone");
            return draw;
        }
        if (keyword == "let") {
            Statement let{Statement::Let, std::string(reader.word()), {}, {}, {}};
            reader.expect("=");
            let.expressions.push_back(reader.whole());
            return let;
        }
        std::string closedBy;
        if (keyword == "if") {
            Statement choice{Statement::If, "", {reader.whole()}, {}, {}};
            choice.body = block(&closedBy);
            if (closedBy == "else") choice.otherwise = block(&closedBy);
            return choice;
        }
        if (keyword == "for") {
            Statement loop{Statement::For, std::string(reader.word()), {}, {}, {}};
            reader.expect("=");
            loop.expressions.push_back(reader.choice());
            reader.expect("..");
            loop.expressions.push_back(reader.whole());
            loop.body = block(&closedBy);
            return loop;
        }
        throw PaintError("<?" + keyword + "?> is not known");
    }

    std::string_view source_;
    std::vector<Statement>& options_;
    std::size_t at_ = 0;
};

void run(const std::vector<Statement>& body, std::string& out, Values& values, const Surroundings& around) {
    for (const Statement& statement : body) {
        const auto value = [&](std::size_t i) { return statement.expressions[i].evaluate(values, around); };
        switch (statement.kind) {
            case Statement::Text:
                out += statement.word;
                break;
            case Statement::Print:
                out += value(0).text();
                break;
            case Statement::Let:
                values.insert_or_assign(statement.word, value(0));
                break;
            case Statement::If:
                run(value(0) ? statement.body : statement.otherwise, out, values, around);
                break;
            case Statement::Draw: {
                Values before = statement.alone ? values : Values();
                around.look(statement.word).write(out, values, around);
                if (statement.alone) values = std::move(before);
                break;
            }
            case Statement::For: {
                const double last = value(1).number();
                for (double i = value(0).number(); i <= last; ++i) {
                    values.insert_or_assign(statement.word, i);
                    run(statement.body, out, values, around);
                }
            }
        }
    }
}

}  // namespace

Value Expression::evaluate(const Values& values, const Surroundings& around) const {
    const auto part = [&](std::size_t i) { return parts[i].evaluate(values, around); };
    switch (kind) {
        case Constant:
            return value;
        case Name: {
            if (const auto found = values.find(word); found != values.end()) return found->second;
            if (const Value* constant = around.constant(word)) return *constant;
            throw PaintError("\"" + word + "\" is not known");
        }
        case Unary:
            return word == "-" ? Value(-part(0).number()) : Value(part(0) ? 0.0 : 1.0);
        case Choice:
            return part(0) ? part(1) : part(2);
        case Binary:
            if (word == "&&") return part(0) ? part(1) : Value(0.0);
            if (word == "||") {
                const Value left = part(0);
                return left ? left : part(1);
            }
            return calculate(word, part(0), part(1));
        case Call:
            break;
    }
    std::vector<Value> arguments;
    for (std::size_t i = 0; i < parts.size(); ++i) arguments.push_back(part(i));
    return around.call(word, arguments);
}

Template::Template(std::string_view source) : body_(Parser(source, options_).block(nullptr)) {}
Template::~Template() = default;
Template::Template(Template&&) noexcept = default;

bool Template::hasOption(std::string_view name) const {
    return std::ranges::any_of(options_, [&](const Statement& option) { return option.word == name; });
}

void Template::write(std::string& out, Values& values, const Surroundings& around) const {
    for (const Statement& option : options_) {
        const Value initial = option.expressions.front().evaluate(values, around);
        const auto [place, missing] = values.emplace(option.word, initial);
        // An option whose default is a colour also takes names of the palette.
        if (missing || !place->second.isText() || !initial.text().starts_with('#')) continue;
        if (const Value* named = around.constant(place->second.text())) place->second = *named;
    }
    run(body_, out, values, around);
}
