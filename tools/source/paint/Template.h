// The small language inside the look templates: an SVG text with ${expressions} and <?statements?>.
//
//   <?with w=96 radius=h/2 gloss?>      options a book line may set, with their defaults; bare words are switches
//   <?let r = min(w, h) / 2?>
//   <?if lit?> … <?else?> … <?end?>
//   <?for i = 1..5?> … <?end?>
//   <?draw panel?>                      what another look draws, with the current values
//   <?draw panel alone?>                the same, but the values that it changes are restored
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct PaintError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Value {
public:
    Value(double number = 0) : number_(number) {}
    Value(std::string text) : text_(std::move(text)), isText_(true) {}

    double number() const;
    std::string text() const;
    bool isText() const { return isText_; }
    explicit operator bool() const { return isText_ ? !text_.empty() : number_ != 0; }

private:
    double number_ = 0;
    std::string text_;
    bool isText_ = false;
};

using Values = std::map<std::string, Value, std::less<>>;

struct Expression;
struct Statement;

// The functions, constants and other looks that a template can use.
struct Surroundings {
    std::function<Value(std::string_view function, std::span<const Value> arguments)> call;
    std::function<const Value*(std::string_view name)> constant;
    std::function<const class Template&(std::string_view name)> look;
};

class Template {
public:
    explicit Template(std::string_view source);
    ~Template();
    Template(Template&&) noexcept;

    bool hasOption(std::string_view name) const;
    void write(std::string& out, Values& values, const Surroundings& around) const;

private:
    std::vector<Statement> options_;  // their defaults, in the order of the template
    std::vector<Statement> body_;
};
