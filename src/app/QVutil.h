#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/LayoutMap.h"
#include "app/Shared.h"
#include "engine/ui/Panel.h"
#include "rules/Ids.h"

inline constexpr std::string_view DEFAULT_FONT = "SIMHEI.TTF";
enum class scale9sprite_state { NORMAL = 0, GRAY = 1 };

namespace engine {
class RichText;
}

// A piece of a text in one colour.
struct ColorTextRun {
    std::string s;
    engine::Color color;
    double scaleSz = 1;    // of the font
    bool newLine = false;  // a line break follows
};

struct ColorTextStyle {
    std::vector<engine::Color> colors{{0, 0, 255}, {255, 0, 0}, {0, 255, 0}};
    std::string delimiters = "#*$";  // after delimiters[i], the text has the colour colors[i]
    double fontSize = 24;
    double width = 0;  // of the lines; 0 = as wide as the text
    std::string font{DEFAULT_FONT};
    std::function<std::vector<ColorTextRun>(std::string_view)> split{};  // for texts with a markup of their own
};

// One key by which records are sorted: a member or a function of the record.
template <class Record>
struct SortKey {
    std::function<std::int64_t(const Record&)> value;
    bool descending = false;
};

// The kinds of message in the remote log.
enum class LogType { Error = 1, Battle = 2, MissingResource = 3 };

// The place in the code from which a function was called.
struct SourcePlace {
    const char* file;
    int line;
    const char* function;

    static constexpr SourcePlace here(const char* file = __builtin_FILE(), int line = __builtin_LINE(),
                                      const char* function = __builtin_FUNCTION()) {
        return {file, line, function};
    }
};

// The old toolbox. Its functions stay, even if nothing calls them, and no new ones are added. For its layout, closing
// and buttons, a screen uses ScreenLayer.h, which builds on this. What else screens share is in public/, by subject.
class QVutilModule {
public:
    QVutilModule();

    // ---- layouts, layers and the popup effect: QVutil.cpp ----
    // Builds a full screen or popup: it gets the screen's size, and its `Node_center` is put in the middle.
    LayoutMap createSceneNode(std::string_view layout) const;
    // Builds a cell or small panel, in its own size. Its root is a widget.
    LayoutMap createCellNode(std::string_view layout) const;
    // Builds a layout without the outlines and the kerning for which the names of its texts ask.
    LayoutMap createNoneOutLineNode(std::string_view layout) const;
    // Returns a map of the widgets inside an embedded layout, or inside a node made by code.
    LayoutMap createMap(engine::Node& node) const { return LayoutMap(engine::Ref<engine::Node>(&node)); }
    engine::Ref<engine::Node> createCCNode() const { return engine::make<engine::Node>(); }

    // Gives texts the edition's font, if it has only one. The end of a text's name decides on the rest: "_N" means a
    // dark outline and kerning, "_M" only kerning.
    void setAllTextOutLine(engine::Node& node, bool skipOutline = false) const;
    std::string getFontString() const { return std::string(DEFAULT_FONT); }
    void changeRootNodeToWidget(LayoutMap& map) const;
    engine::Ref<engine::Widget> changeNodeToWidget(engine::Node& node) const;
    void changeParent(engine::Node& node, engine::Node& parent) const { node.changeParent(parent); }

    struct Margins {
        std::optional<double> top, bottom, left, right;  // top wins over bottom, left over right
    };
    void setUIMargin(engine::Node& node, const Margins& margins) const;
    // On screens higher than the design, moves the node up (1) or down (-1) by the difference.
    void displayAdaptation(engine::Node& node, int direction = 1) const;
    // Gives all images in the node their picture's own size. Skips nodes whose field `notIgnoreSize` is true, with all
    // that is in them.
    void ignoreContentSizeImg(engine::Node& node) const;

    // Creates a layer that covers the screen and keeps touches from what is below it: a darkened one, or a clear one.
    engine::Ref<engine::Panel> createUILayer() const;
    engine::Ref<engine::Panel> createUILayerClearColorBackGround() const;
    // Makes the node pop up from nothing. Touches are off until it has its full size.
    void windowShowEff(engine::Node& node);
    void windowEffCloseToRemove(engine::Node& node, engine::Node* toRemove = nullptr, std::function<void()> done = {});

    // Locks are counted: touches return when the last one is released.
    void disableTouch();
    void enableTouch();
    // A lock that is released when the last copy of it is gone.
    using TouchLock = std::shared_ptr<void>;
    TouchLock lockTouch();

    void clearCache() const;
    void pauseAll(engine::Node& node) const;
    void resumeAll(engine::Node& node) const;

    // ---- touches: QVutilTouch.cpp ----
    bool checkAABB(engine::Vec2 point, const engine::Rect& rect) const { return rect.contains(point); }
    bool checkBtnHit(const engine::Touch& touch, const engine::Node& node) const {
        return checkWidgetHit(touch.position, node);
    }
    bool checkWidgetHit(engine::Vec2 point, const engine::Node& node) const;
    bool checkMoveRangeAABB(engine::Vec2 begin, engine::Vec2 end, double range = 15) const;

    // For a plain tap there is `onTap` of ScreenLayer.h.
    using TouchHandler = std::function<void(const engine::TouchEvent&)>;
    void onButtonTouch(engine::Widget& button, engine::Node& cover, std::function<void()> tapped) const;
    // With `all`, the handler is called for every touch event, otherwise only for taps.
    void onButtonTwoImagTouch(engine::Widget& button, engine::Node& normal, engine::Node& pressed, TouchHandler handler,
                              bool all = false) const;
    void onButtonTwoImagTouchNormal(engine::Widget& button, TouchHandler handler, bool all = false,
                                    std::string_view normal = "Image_word1",
                                    std::string_view pressed = "Image_word2") const;
    struct TwoTextures {
        std::function<void()> normalCallBack, chooseCallBack;
    };
    void onTwoTextureClick(engine::Widget& normal, engine::Widget& chosen, bool state = false,
                           TwoTextures callbacks = {}) const;

    struct LongPress {
        std::function<void(int count)> longPressCallback;  // on every tick once the press has become long
        std::function<void()> callback;                    // for a press that stayed short
        std::function<void(const engine::TouchEvent&, bool isLong)> eventback;
        double interval = 0.1;   // seconds from tick to tick
        double threshold = 0.5;  // seconds after which a press is long
        bool accelerates = false;
        int topCount = 10;
        bool moveEnds = false;
    };
    void onTouchLongPressAdd(engine::Widget& target, LongPress press) const;

    engine::Ref<engine::Image> createCheckBoxGraySprite(const engine::CheckBox& box) const;
    void setImageState(engine::Widget& widget, scale9sprite_state state, bool tints = false) const;

    // ---- texts and numbers: QVutilText.cpp ----
    // Turns "plain*emphasised#plain again" into lines of coloured text. Null if the text has no letter to show.
    engine::Ref<engine::RichText> getColorTxt(std::string_view text, const ColorTextStyle& style = {}) const;
    // Returns 1234567 as "1,234,567".
    std::string getNumString(std::int64_t number, std::string_view separator = ",") const;
    // Returns a comparison for std::sort, by the first key in which two records differ. `observer` is called with every
    // pair that is compared.
    template <class Record>
    auto getComp(std::vector<SortKey<Record>> keys,
                 std::function<void(const Record&, const Record&)> observer = {}) const {
        return [keys = std::move(keys), observer = std::move(observer)](const Record& a, const Record& b) {
            if (observer) observer(a, b);
            for (const auto& key : keys) {
                const auto first = key.value(a), second = key.value(b);
                if (first != second) return key.descending ? first > second : first < second;
            }
            return false;
        };
    }
    std::string printHex(std::string_view bytes) const;  // upper case, two digits a byte
    std::string HexToString(std::string_view digits) const;
    static bool isJapan();

    // ---- what goes wrong: QVutilLog.cpp ----
    // Returns the functions from `first` to `last` on the call stack, one per line, and logs them. 1 is this function,
    // 2 its caller.
    std::string printCallStack(int first = 3, int last = 10) const;
    // Logs the message, and sends it to the makers' server. It must not contain tokens, passwords or account data.
    void send_log(std::string_view message, LogType type = LogType::Error,
                  SourcePlace where = SourcePlace::here()) const;

private:
    struct Locks {
        int count = 0;
        void take();
        void giveBack();
    };
    std::shared_ptr<Locks> locks = std::make_shared<Locks>();
    engine::Size screen;
};
inline Shared<QVutilModule> QVutil;
