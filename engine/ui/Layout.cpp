#include "engine/ui/Layout.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <iterator>
#include <map>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "engine/Log.h"
#include "engine/animation/Armature.h"
#include "engine/animation/Particles.h"
#include "engine/animation/Skeleton.h"
#include "engine/files/Files.h"
#include "engine/text/Catalogue.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Pin.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace engine {

struct Layouts::Element {
    std::function<Ref<Node>()> make;
    std::vector<std::function<void(Node&)>> settings;
    std::vector<Element> children;
    std::string embeds;  // the layout to build here
};

namespace {

constexpr int deepest = 16;         // of layouts within layouts
constexpr int deepestElement = 64;  // within one layout

struct Mistake : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// ---- values ----

std::vector<std::string> words(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

double number(const std::string& text) {
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) throw Mistake("\"" + text + "\" is no number");
    return value;
}

std::vector<double> numbers(const std::string& text, std::size_t count) {
    std::vector<double> list;
    for (const std::string& word : words(text)) list.push_back(number(word));
    if (list.size() != count) throw Mistake("\"" + text + "\" should be " + std::to_string(count) + " numbers");
    return list;
}

Vec2 pair(const std::string& text) {
    const auto list = numbers(text, 2);
    return {list[0], list[1]};
}

Size extent(const std::string& text) {
    const Vec2 v = pair(text);
    return {v.x, v.y};
}

Rect rectangle(const std::string& text) {
    const auto list = numbers(text, 4);
    return {list[0], list[1], list[2], list[3]};
}

bool truth(const std::string& text) {
    if (text == "yes") return true;
    if (text == "no") return false;
    throw Mistake("\"" + text + "\" should be yes or no");
}

Color color(const std::string& text) {
    unsigned value = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (text.size() != 7 || text[0] != '#' || error != std::errc() || end != text.data() + text.size())
        throw Mistake("\"" + text + "\" is no colour like #ffcc00");
    return {std::uint8_t(value >> 16), std::uint8_t(value >> 8), std::uint8_t(value)};
}

bool isWording(std::string_view attribute) {
    return attribute == "text" || attribute == "title" || attribute == "placeholder";
}

std::string asItIs(const std::string& text) { return text; }

template <class Choice>
Choice choice(const std::string& text, const std::vector<std::pair<const char*, Choice>>& choices) {
    for (const auto& [name, value] : choices) {
        if (text == name) return value;
    }
    throw Mistake("\"" + text + "\" is not one of the choices");
}

// Returns choice() as a parser for an attribute.
template <class Choice>
auto oneOf(std::initializer_list<std::pair<const char*, Choice>> choices) {
    return [choices = std::vector(choices)](const std::string& text) { return choice(text, choices); };
}

}  // namespace

// ---- reading ----

// Reads the attributes of one element. Every attribute that is asked for becomes `known`; any other in the file is
// reported as a mistake.
struct LayoutParser {
    using Element = Layouts::Element;

    Element element;
    pugi::xml_node xml;
    std::vector<std::string> known{};

    template <class Use>
    void with(const char* attribute, Use use) {
        known.emplace_back(attribute);
        if (const auto found = xml.attribute(attribute)) {
            try {
                use(isWording(attribute) ? translated(found.value()) : std::string(found.value()));
            } catch (const Mistake& mistake) {
                throw Mistake(std::string(attribute) + ": " + mistake.what());
            }
        }
    }
    std::string text(const char* attribute) {
        std::string value;
        with(attribute, [&](std::string found) { value = std::move(found); });
        return value;
    }
    template <class Kind, class Apply>
    void set(Apply apply) {
        element.settings.push_back([apply = std::move(apply)](Node& node) { apply(static_cast<Kind&>(node)); });
    }
    // Reads an attribute that is one value. The value is parsed once, and given to each node that is built.
    template <class Kind, class Parse, class Apply>
    void value(const char* attribute, Parse parse, Apply apply) {
        with(attribute, [&](const std::string& text) {
            set<Kind>([value = parse(text), apply](Kind& node) { apply(node, value); });
        });
    }
    template <class Kind>
    void kind() {
        element.make = [] { return Ref<Node>(make<Kind>()); };
    }

    void common(const Size& parent) {
        value<Node>("name", asItIs, [](Node& n, const auto& v) { n.setName(v); });
        value<Node>("at", pair, [](Node& n, Vec2 v) { n.setPosition(v); });
        value<Node>("anchor", pair, [](Node& n, Vec2 v) { n.setAnchor(v); });
        value<Node>(
            "scale", [](const auto& t) { return words(t).size() == 1 ? Vec2{number(t), number(t)} : pair(t); },
            [](Node& n, Vec2 v) { n.setScale(v.x, v.y); });
        value<Node>("rotation", number, [](Node& n, double v) { n.setRotation(v); });
        value<Node>("skew", pair, [](Node& n, Vec2 v) { n.setSkew(v); });
        value<Node>("opacity", number, [](Node& n, double v) { n.setOpacity(v); });
        value<Node>("tint", color, [](Node& n, Color v) { n.setTint(v); });
        value<Node>("z", number, [](Node& n, double v) { n.setZ(static_cast<std::int64_t>(v)); });
        value<Node>("tag", number, [](Node& n, double v) { n.setTag(static_cast<int>(v)); });
        value<Node>("visible", truth, [](Node& n, bool v) { n.setVisible(v); });
        with("pin", [&](const std::string& text) { pin(text, parent); });
    }

    void pin(const std::string& text, const Size& parent) {
        Pin pin;
        pin.parent = parent;
        for (const std::string& word : words(text)) {
            using Place = Pin::Place;
            const auto add = [](Place& axis, Place edge) { axis = axis == Place::none ? edge : Place::both; };
            if (word == "left")
                add(pin.x, Place::near);
            else if (word == "right")
                add(pin.x, Place::far);
            else if (word == "bottom")
                add(pin.y, Place::near);
            else if (word == "top")
                add(pin.y, Place::far);
            else if (word == "x")
                pin.x = Place::share;
            else if (word == "y")
                pin.y = Place::share;
            else if (word == "width")
                pin.shareWidth = true;
            else if (word == "height")
                pin.shareHeight = true;
            else
                throw Mistake("\"" + word + "\" is no side and no share");
        }
        // The pin comes after all other settings, when size and place are known.
        set<Node>([pin](Node& node) {
            Pin own = pin;
            own.position = node.position();
            own.size = node.size();
            node.pin = std::make_unique<const Pin>(own);
        });
    }

    void widget() {
        value<Widget>("touch", truth, [](Widget& w, bool v) { w.setTouchEnabled(v); });
        value<Widget>("swallow", truth, [](Widget& w, bool v) { w.setSwallow(v); });
        // How far beyond its edges the widget still feels a finger: for small buttons.
        value<Widget>("reach", number, [](Widget& w, double v) { w.fields.set("reach", v); });
        value<Widget>("enabled", truth, [](Widget& w, bool v) { w.setEnabled(v); });
        value<Widget>("bright", truth, [](Widget& w, bool v) { w.setBright(v); });
    }
    void size() {
        value<Node>("size", extent, [](Node& n, Size v) { n.setSize(v); });
    }
    // A picture that is given a size is stretched to it.
    void picture() {
        widget();
        value<PictureWidget>("size", extent, [](PictureWidget& w, Size v) {
            w.setOwnSize(false);
            w.setSize(v);
        });
        value<PictureWidget>("middle", rectangle, [](PictureWidget& w, Rect v) { w.setMiddle(v); });
    }

    void panel() {
        with("fill", [&](const auto& t) { set<Panel>([c = color(t)](Panel& p) { p.setBackground(c); }); });
        value<Panel>("fillopacity", number, [](Panel& p, double v) { p.setBackgroundOpacity(v); });
        value<Panel>("frosted", truth, [](Panel& p, bool v) { p.setFrosted(v); });
        value<Panel>("clip", truth, [](Panel& p, bool v) { p.setClipping(v); });
        std::optional<Rect> middle;
        with("middle", [&](const auto& t) { middle = rectangle(t); });
        value<Panel>("src", asItIs, [middle](Panel& p, const auto& v) { p.setBackgroundPicture(v, middle); });
    }

    TextStyle style() {
        TextStyle style;
        style.font = text("font");
        with("fontsize", [&](const auto& t) { style.size = number(t); });
        with("face", [&](const auto& t) {
            using F = TextStyle::Face;
            style.face = choice<F>(t, {{"reading", F::Reading}, {"sign", F::Sign}});
        });
        with("color", [&](const auto& t) { style.color = color(t); });
        with("outline", [&](const auto& t) {
            const auto parts = words(t);
            if (parts.size() != 2) throw Mistake("should be a colour and a width");
            style.outlineColor = color(parts[0]);
            style.outline = number(parts[1]);
        });
        with("spacing", [&](const auto& t) { style.spacing = number(t); });
        with("linespacing", [&](const auto& t) { style.lineSpacing = number(t); });
        with("break", [&](const auto& t) {
            style.breakAnywhere = choice<bool>(t, {{"anywhere", true}, {"words", false}, {"evenly", false}});
            style.even = t == "evenly";
        });
        with("align", [&](const auto& t) {
            using H = TextStyle::Horizontal;
            using V = TextStyle::Vertical;
            for (const std::string& word : words(t)) {
                if (word == "top" || word == "middle" || word == "bottom")
                    style.vertical = choice<V>(word, {{"top", V::Top}, {"middle", V::Center}, {"bottom", V::Bottom}});
                else
                    style.horizontal = choice<H>(word, {{"left", H::Left}, {"center", H::Center}, {"right", H::Right}});
            }
        });
        return style;
    }

    // ---- the elements ----

    void read(const std::string& tag) {
        using P = LayoutParser;
        static const std::map<std::string_view, void (P::*)()> elements = {
            {"Node", &P::node},
            {"Widget", &P::plainWidget},
            {"Panel", &P::container<Panel>},
            {"Image", &P::image},
            {"Button", &P::button},
            {"CheckBox", &P::checkBox},
            {"Text", &P::label<Text>},
            {"Label", &P::label<Label>},
            {"Digits", &P::digits},
            {"Bar", &P::bar},
            {"Slider", &P::slider},
            {"TextField", &P::textField},
            {"ScrollView", &P::scrollView},
            {"PageView", &P::container<PageView>},
            {"RichText", &P::richText},
            {"Armature", &P::armature},
            {"Skeleton", &P::skeleton},
            {"Particles", &P::particles},
            {"Layout", &P::embedded},
        };
        const auto found = elements.find(tag);
        if (found == elements.end()) throw Mistake("there is no such element");
        (this->*found->second)();
    }

    void node() {
        kind<Node>();
        size();
    }
    void plainWidget() {
        kind<Widget>();
        widget();
        size();
    }
    template <class Kind>
    void container() {
        kind<Kind>();
        widget();
        size();
        panel();
    }
    template <class Kind>
    void label() {
        widget();
        kind<Kind>();
        TextStyle how = style();
        const bool isTitle = std::string_view(xml.parent().name()) == "Button";
        if (isTitle && how.face == TextStyle::Face::ByLooks) how.face = TextStyle::Face::Sign;
        with("size", [&](const auto& t) { how.area = extent(t); });
        set<Kind>([how, string = text("text")](Kind& label) {
            label.setStyle(how);
            label.setText(string);
        });
    }

    void image() {
        kind<Image>();
        picture();
        value<Image>("src", asItIs, [](Image& i, const auto& v) { i.load(v); });
        with("flip", [&](const auto& t) {
            const bool x = t.find('x') != t.npos, y = t.find('y') != t.npos;
            set<Image>([x, y](Image& image) { image.setFlip(x, y); });
        });
    }

    void button() {
        kind<Button>();
        picture();
        set<Button>([normal = text("src"), pressed = text("pressed"), disabled = text("disabled")](Button& b) {
            b.load(normal, pressed, disabled);
        });
        value<Button>("title", asItIs, [how = style()](Button& b, const auto& v) {
            b.titleLabel().setStyle(how);
            b.setTitle(v);
        });
    }

    void checkBox() {
        kind<CheckBox>();
        picture();
        const CheckBox::Pictures pictures{text("src"), text("pressed"), text("mark"), text("disabled"),
                                          text("disabledmark")};
        set<CheckBox>([pictures](CheckBox& box) { box.load(pictures); });
        value<CheckBox>("selected", truth, [](CheckBox& box, bool v) { box.setSelected(v); });
    }

    void digits() {
        kind<DigitLabel>();
        widget();
        const std::string strip = text("src");
        with("cell", [&](const auto& t) {
            set<DigitLabel>([strip, cell = extent(t)](DigitLabel& d) { d.load(strip, cell.width, cell.height); });
        });
        value<DigitLabel>("text", asItIs, [](DigitLabel& d, const auto& v) { d.setText(v); });
    }

    void bar() {
        kind<LoadingBar>();
        picture();
        value<LoadingBar>("src", asItIs, [](LoadingBar& b, const auto& v) { b.load(v); });
        value<LoadingBar>("percent", number, [](LoadingBar& b, double v) { b.setPercent(v); });
        value<LoadingBar>("from", oneOf<bool>({{"left", false}, {"right", true}}),
                          [](LoadingBar& b, bool v) { b.setFromRight(v); });
    }

    void slider() {
        kind<Slider>();
        picture();
        set<Slider>([bar = text("src"), fill = text("fill"), knob = text("knob"),
                     held = text("knobpressed")](Slider& s) { s.load(bar, fill, knob, held); });
        value<Slider>("percent", number, [](Slider& s, double v) { s.setPercent(v); });
    }

    void textField() {
        kind<TextField>();
        widget();
        set<TextField>([how = style()](TextField& f) { f.setStyle(how); });
        size();
        value<TextField>("lines", oneOf<bool>({{"one", false}, {"several", true}}),
                         [](TextField& f, bool v) { f.setLines(v); });
        value<TextField>("limit", number, [](TextField& f, double v) { f.setLimit(static_cast<int>(v)); });
        value<TextField>("limited", truth, [](TextField& f, bool v) { f.setLimited(v); });
        value<TextField>("password", truth, [](TextField& f, bool v) { f.setPassword(v); });
        value<TextField>("placeholder", asItIs, [](TextField& f, const auto& v) { f.setPlaceholder(v); });
        value<TextField>("placeholdercolor", color, [](TextField& f, Color v) { f.setPlaceholderColor(v); });
        value<TextField>("text", asItIs, [](TextField& f, const auto& v) { f.setText(v); });
    }

    void scrollView() {
        container<ScrollView>();
        using D = ScrollView::Direction;
        value<ScrollView>("direction",
                          oneOf<D>({{"vertical", D::vertical}, {"horizontal", D::horizontal}, {"both", D::both}}),
                          [](ScrollView& s, D v) { s.setDirection(v); });
        value<ScrollView>("bounce", truth, [](ScrollView& s, bool v) { s.setBounce(v); });
        value<ScrollView>("fade", truth, [](ScrollView& s, bool v) { s.setFading(v); });
        value<ScrollView>("indicator", truth, [](ScrollView& s, bool v) { s.setIndicator(v); });
        value<ScrollView>("inner", extent, [](ScrollView& s, Size v) {
            s.setInnerSize(v);
            s.setInnerPosition({0, s.size().height - s.innerSize().height});
        });
    }

    void richText() {
        kind<RichText>();
        widget();
        value<RichText>("size", extent, [](RichText& r, Size v) {
            r.setArea(v);
            r.setSize(v);
        });
    }

    void particles() {
        element.make = [file = text("src")]() -> Ref<Node> { return make<Particles>(file); };
    }

    void embedded() {
        element.embeds = text("src");
        if (element.embeds.empty()) throw Mistake("src is missing");
    }

    // Code looks armatures and skeletons up by name and waits for their callbacks, so a missing file gives an empty
    // figure.
    void armature() {
        const std::string file = text("src"), movement = text("play");
        if (file.empty()) throw Mistake("src is missing");
        const std::string name = file.substr(file.rfind('/') + 1, file.rfind('.') - file.rfind('/') - 1);
        element.make = [file, name]() -> Ref<Node> {
            armatures.addFile(file);
            if (const auto made = armatures.create(name)) return made;
            return engine::make<Armature>(name, nullptr);
        };
        enum Run { Loop, Once, Still } run = Loop;
        with("run", [&](const auto& t) { run = choice<Run>(t, {{"loop", Loop}, {"once", Once}, {"still", Still}}); });
        set<Armature>([movement, run](Armature& a) {
            const auto how = run == Loop ? Armature::Run::Looping : Armature::Run::Once;
            movement.empty() ? a.play(0, how) : a.play(movement, how);
            if (run == Still) a.stop();
        });
    }
    void skeleton() {
        const std::string file = text("src");
        if (file.empty()) throw Mistake("src is missing");
        double size = 1;
        with("filescale", [&](const auto& t) { size = number(t); });
        element.make = [file, size]() -> Ref<Node> {
            if (const auto made = Skeleton::load(file, file.substr(0, file.rfind('.')) + ".atlas", size)) return made;
            return engine::make<Skeleton>(file, nullptr, size);
        };
        const std::string animation = text("play");
        bool loop = true;
        with("run", [&](const auto& t) { loop = choice<bool>(t, {{"loop", true}, {"once", false}}); });
        if (!animation.empty()) set<Skeleton>([animation, loop](Skeleton& s) { s.set(animation, loop); });
    }

    static Element parse(pugi::xml_node xml, const Size& parent,
                         const std::function<void(pugi::xml_node, std::string)>& complain, int depth = 1) {
        LayoutParser parser{{}, xml};
        try {
            parser.read(xml.name());
            parser.common(parent);
            for (const auto& attribute : xml.attributes()) {
                if (std::find(parser.known.begin(), parser.known.end(), attribute.name()) == parser.known.end())
                    throw Mistake(std::string("there is no attribute ") + attribute.name());
            }
        } catch (const Mistake& mistake) {
            complain(xml, mistake.what());
        }
        // A faulty element still stands in the tree, so that its children and siblings show.
        if (!parser.element.make && parser.element.embeds.empty()) parser.kind<Widget>();
        Size size;
        if (const auto given = xml.attribute("size")) std::istringstream(given.value()) >> size.width >> size.height;
        if (depth == deepestElement && xml.first_child()) {
            complain(xml, "what is nested deeper is left out");
            return std::move(parser.element);
        }
        for (const auto& child : xml.children()) {
            if (child.type() == pugi::node_element)
                parser.element.children.push_back(parse(child, size, complain, depth + 1));
        }
        return std::move(parser.element);
    }
};

// ---- building ----

std::shared_ptr<const Layouts::Element> Layouts::find(const std::string& name) {
    if (const auto known = parsed.find(name); known != parsed.end()) return known->second;
    const std::string file = name + ".xml";
    const auto content = files.readIfThere(file);
    if (!content) {
        log("there is no layout {}", name);
        return parsed[name] = nullptr;
    }
    pugi::xml_document document;
    const auto lineAt = [&](std::ptrdiff_t offset) {
        return 1 + std::count(content->begin(),
                              content->begin() + std::clamp<std::ptrdiff_t>(offset, 0, content->size()), '\n');
    };
    const auto result = document.load_buffer(content->data(), content->size());
    if (!result || !document.document_element()) {
        log("{}:{}: broken layout: {}", file, lineAt(result.offset), result.description());
        return parsed[name] = nullptr;
    }
    const auto complain = [&](pugi::xml_node xml, const std::string& what) {
        log("{}:{}: {} {}: {}", file, lineAt(xml.offset_debug()), xml.name(), xml.attribute("name").value(), what);
    };
    return parsed[name] =
               std::make_shared<const Element>(LayoutParser::parse(document.document_element(), {}, complain));
}

Ref<Node> Layouts::stamp(const Element& element) {
    Ref<Node> node;
    if (element.embeds.empty()) {
        node = element.make();
    } else {
        Built inner = build(element.embeds);
        node = inner.root ? inner.root : make<Node>();
        node->fields.set("animation", inner.animation);
    }
    for (const auto& apply : element.settings) apply(*node);
    for (const Element& child : element.children) node->addChild(stamp(child));
    if (auto* pages = element.children.empty() ? nullptr : dynamic_cast<PageView*>(node.get()))
        pages->setSize(pages->size());  // puts the pages side by side
    return node;
}

Layouts::Built Layouts::build(std::string name) {
    std::replace(name.begin(), name.end(), '.', '/');
    const auto element = find(name);
    if (!element) return {};
    if (depth >= deepest) {
        log("layout {} holds itself", name);
        return {};
    }
    ++depth;
    Built built{stamp(*element), make<Timeline>()};
    --depth;
    return built;
}

void Layouts::arrange(Node& node) {
    for (const auto& child : node.children()) {
        if (const Pin* pin = child->pin.get()) {
            const Size now = node.size();
            Size size = child->size();
            Vec2 place = child->position();
            const auto axis = [](Pin::Place kind, bool shareSize, double parentWas, double parentIs, double placeWas,
                                 double sizeWas, double anchor, double& place, double& size) {
                const double grown = parentIs - parentWas;
                if (shareSize && parentWas > 0) size = sizeWas * parentIs / parentWas;
                if (kind == Pin::Place::near) place = placeWas + anchor * (shareSize ? size - sizeWas : 0);
                if (kind == Pin::Place::far) place = placeWas + grown - (1 - anchor) * (shareSize ? size - sizeWas : 0);
                if (kind == Pin::Place::share && parentWas > 0) place = placeWas * parentIs / parentWas;
                if (kind == Pin::Place::both) {
                    size = sizeWas + grown;
                    place = placeWas + anchor * grown;
                }
            };
            const Vec2 anchor = child->anchor();
            axis(pin->x, pin->shareWidth, pin->parent.width, now.width, pin->position.x, pin->size.width, anchor.x,
                 place.x, size.width);
            axis(pin->y, pin->shareHeight, pin->parent.height, now.height, pin->position.y, pin->size.height, anchor.y,
                 place.y, size.height);
            if (!(size == child->size())) child->setSize(size);
            child->setPosition(place);
        }
        arrange(*child);
    }
}

}  // namespace engine
