#include "app/public/boards/Showcase.h"

#include <algorithm>

#include "app/IconPath.h"
#include "app/public/ScreenShape.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace showcase {
namespace {

constexpr double shortestScreen = 1200, railWidth = 218, topBar = 84, air = 20, rim = 40, footAir = 12, tabHeight = 54;
constexpr Size usualBoard{900, 600};
constexpr std::string_view arrangementField = "arrangement";

struct Place {
    Vec2 at;
    double scale = 1;  // 0 = there is no room for it
};
constexpr Place nowhere{{}, 0};

struct Bubble {
    const char* picture;
    Vec2 middleOfText;
    Size text;
};
constexpr Bubble wideBubble{"bubble_wide", {182, 75}, {318, 92}}, lowBubble{"bubble_low", {204, 48}, {376, 80}},
    smallBubble{"bubble_small", {114, 93}, {200, 120}}, tallBubble{"XFLB_shuomingkuang", {106, 113}, {184, 152}};

// Where the title, the host, the prize and the rest stand, relative to the middle of the board's left edge.
struct Arrangement {
    Size room;  // needed to the left of the board, and above it
    Place title, stage, prize, host, speech, counter;
    Place silentTitle, silentHost;  // while the host has no speech bubble
    Bubble bubble;
};
constexpr Arrangement beside{.room = {384, 0},
                             .title = {{-196, 248}},
                             .stage = {{-196, -250}, 0.96},
                             .prize = {{-276, -246}, 0.92},
                             .host = {{-128, -250}, 0.62},
                             .speech = {{-196, 130}},
                             .counter = {{-196, -278}},
                             .silentTitle = {{-196, 216}},
                             .silentHost = {{-132, -250}, 0.68},
                             .bubble = wideBubble};
constexpr Arrangement narrow{.room = {226, 0},
                             .title = {{-116, 266}, 0.6},
                             .stage = {{-116, -266}, 0.58},
                             .prize = nowhere,
                             .host = {{-116, -262}, 0.52},
                             .speech = {{-116, 132}},
                             .counter = {{-116, -282}},
                             .silentTitle = {{-116, 170}, 0.6},
                             .silentHost = {{-116, -262}, 0.58},
                             .bubble = tallBubble};
constexpr Arrangement above{.room = {0, 196},
                            .title = {{210, 446}, 0.9},
                            .stage = nowhere,
                            .prize = {{770, 284}, 0.66},
                            .host = {{550, 232}, 0.5},
                            .speech = {{228, 354}},
                            .counter = {{770, 376}, 1.4},
                            .silentTitle = {{240, 396}, 1.15},
                            .silentHost = {{570, 232}, 0.5},
                            .bubble = lowBubble};
constexpr Arrangement onPoster{.room = {},
                               .title = {},
                               .stage = nowhere,
                               .prize = {},
                               .host = {{360, 24}, 0.5},
                               .speech = {{350, 372}},
                               .counter = {},
                               .silentTitle = {},
                               .silentHost = {{360, 24}, 0.5},
                               .bubble = smallBubble};

Size screen() { return Loop::current()->screenSize(); }

LayoutMap hostOf(const LayoutMap& page) { return LayoutMap(Ref<Node>(&page["FileNode_host"])); }

Node& portraitIn(const LayoutMap& host) { return host[host.find("Image_pet") ? "Image_pet" : "Image_lihui"]; }

void put(Node* part, const Place& place) {
    if (!part) return;
    part->setPosition(place.at);
    part->setScale(place.scale);
    if (place.scale == 0) part->setVisible(false);
}

void arrange(const LayoutMap& page, const Arrangement& how) {
    const LayoutMap host = hostOf(page);
    put(host.find("Image_stage"), how.stage);
    put(host.find("Image_prize"), how.prize);
    put(host.find("Image_itemIconbg"), how.counter);
    put(host.find("Image_desc"), how.speech);
    host.root->fields.set(arrangementField, how);
    host.image("Image_desc").load("UI/activityUI/" + std::string(how.bubble.picture) + ".png");
    Label& text = host.text("Text_desc_M");
    text.setPosition(how.bubble.middleOfText);
    text.change([&](TextStyle& style) { style.area = how.bubble.text; });
    say(page, "");
}

// Returns the arrangement above a board, with host and prize at its right end. Beside a few tabs, the prize stands
// lower, on the board's edge. Beside a long row of tabs there is room only for the host, so the prize stands on the
// tabs.
Arrangement over(double boardWidth, Top top) {
    Arrangement how = above;
    const double wider = boardWidth - usualBoard.width, lower = top == Top::tabs ? tabHeight : 0;
    for (Place* place : {&how.prize, &how.host, &how.silentHost, &how.counter, &how.speech}) place->at.x += wider;
    how.prize.at.y -= lower;
    if (top == Top::manyTabs) {
        how.prize = {{590, 296}, 0.5};
        for (Place* place : {&how.host, &how.silentHost}) place->at.x = 812;
    }
    return how;
}

void placeBoard(const LayoutMap& page, double boardWidth, Top top, double left) {
    const Size free{screen().width - left - air - awayFromCamera(screen(), rim), screen().height - topBar - footAir};
    const auto scaleOf = [&](const Arrangement& how) {
        return std::min(free.width / (boardWidth + how.room.width),
                        free.height / (usualBoard.height + how.room.height));
    };
    constexpr double largeEnough = 0.94;
    const Arrangement how = scaleOf(beside) >= largeEnough     ? beside
                            : scaleOf(above) > scaleOf(narrow) ? over(boardWidth, top)
                                                               : narrow;
    const double scale = scaleOf(how);
    const Vec2 middle{left + (free.width + how.room.width * scale - screen().width) / 2,
                      footAir + (free.height - how.room.height * scale - screen().height) / 2};
    page.root->setPosition(middle);
    page.root->setScale(scale);
    put(page.find("Image_background"), {middle * (-1 / scale), 1 / scale});
    page["FileNode_host"].setPosition(-boardWidth / 2, 0);
    arrange(page, how);
}

}  // namespace

double railIndent() { return std::max(0.0, screen().width - shortestScreen) / 12; }

void placeBoard(const LayoutMap& page, Top top) {
    placeBoard(page, usualBoard.width, top, railIndent() + railWidth + air / 2);
}

void placeWideBoard(const LayoutMap& page, double boardWidth, Top top) {
    placeBoard(page, boardWidth, top, air + awayFromCamera(screen(), rim));
}

void placePoster(const LayoutMap& page) {
    constexpr double headingX = -115, lowestHeading = 566;
    page.root->setPosition((railIndent() + railWidth) / 2, -screen().height / 2);
    const double spare = screen().height - phoneHeight;
    put(&page["Node_heading"], {{headingX + spare / 4, lowestHeading + spare * 0.62}, 1 + spare / 1200});
    page["FileNode_host"].setPosition(railIndent() * 2, 0);  // a long screen gives the host more room
    arrange(page, onPoster);
}

void showHost(const LayoutMap& page, int model) {
    const auto portrait = IconPath->loadPetBigModle(model);
    portraitIn(hostOf(page)).addChild(portrait);
    IconPath->changeAction(*portrait);
}

void showCounter(const LayoutMap& page) {
    const LayoutMap host = hostOf(page);
    host["Image_itemIconbg"].setVisible(true);
    if (host.root->fields.get<Arrangement>(arrangementField)->room.height > 0) put(host.find("Image_prize"), nowhere);
}

void say(const LayoutMap& page, const std::string& text) {
    const LayoutMap host = hostOf(page);
    const Arrangement& how = *host.root->fields.get<Arrangement>(arrangementField);
    put(host.find("Image_title"), text.empty() ? how.silentTitle : how.title);
    put(&portraitIn(host), text.empty() ? how.silentHost : how.host);
    host["Image_desc"].setVisible(!text.empty());
    host.text("Text_desc_M").setText(text);
    fitText(host.text("Text_desc_M"));
}

}  // namespace showcase
