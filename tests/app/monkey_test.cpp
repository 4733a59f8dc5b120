// A monkey at the phone: it taps, drags and types without sense, on a bad network, and nothing may break.
//
// MONKEY_ROUNDS=500 lets it play longer, MONKEY_SEED=7 plays another game, MONKEY_TELLS=1 prints each move before it is
// made, and each screen when it is first seen.
#include <cstdlib>
#include <deque>
#include <iostream>
#include <random>
#include <set>
#include <sstream>

#include "ClientState.h"
#include "Complaints.h"
#include "Editions.h"
#include "Played.h"
#include "app/CTGuide/CTGuide.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/MyApp.h"
#include "app/QvExitTip.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "engine/Platform.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "server/friends_save.pb.h"
#include "server/neighbours.h"
#include "server/props.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/world.h"

using namespace engine;

namespace {

constexpr int usualRounds = 64, movesARound = 30;
constexpr std::size_t movesRemembered = 25;

int fromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

Loop& loop() { return *Loop::current(); }

// The path of names to the node. A screen has no name, so its class stands for it.
std::string pathOf(const Node& node) {
    if (dynamic_cast<const ScreenLayer*>(&node) && typeid(node) != typeid(ScreenLayer)) return typeid(node).name();
    return (node.parent() ? pathOf(*node.parent()) : "") + (node.name().empty() ? "" : '/' + node.name());
}

Vec2 middle(const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); }

bool isCutOff(const Node& node, Vec2 point) {
    return node.parent() && (node.parent()->cutsOff(point) || isCutOff(*node.parent(), point));
}

// The widgets whose middle a finger reaches, found in one walk from the front.
struct Reachable {
    explicit Reachable(Node& scene) { visit(scene); }

    std::vector<Node*> widgets;

private:
    void visit(Node& node) {
        if (!node.isVisible() || allCovered) return;
        const auto& children = node.inDrawingOrder();
        auto child = children.rbegin();
        for (; child != children.rend() && (*child)->z() >= 0; ++child) visit(**child);
        if (auto* widget = dynamic_cast<Widget*>(&node); widget && !allCovered) consider(*widget);
        for (; child != children.rend(); ++child) visit(**child);
    }
    void consider(Widget& widget) {
        if (!widget.isTouchEnabled() || !widget.isEnabled() || widget.isPaused()) return;
        const Size screen = loop().screenSize();
        allCovered = widget.swallowsAt({1, 1}) && widget.swallowsAt({screen.width - 1, screen.height - 1});
        const Vec2 point = middle(widget);
        const auto covers = [point](Node* other) { return other->swallowsAt(point) && !isCutOff(*other, point); };
        if (!allCovered && Rect{0, 0, screen.width, screen.height}.contains(point) && !isCutOff(widget, point) &&
            std::ranges::none_of(inFront, covers))
            widgets.push_back(&widget);
        inFront.push_back(&widget);
    }

    std::vector<Node*> inFront;
    bool allCovered = false;
};

std::vector<Node*> reachable() { return Reachable(*loop().scene()).widgets; }

std::vector<Node*> reachable(std::initializer_list<std::string_view> names) {
    auto widgets = reachable();
    std::erase_if(widgets, [names](const Node* widget) { return std::ranges::count(names, widget->name()) == 0; });
    return widgets;
}

// The names of widgets that lead out of a screen.
constexpr std::string_view exits[] = {"Button_guanbi", "Button_close", "Button_X",   "Button_back",
                                      "Button_skip",   "Button_NO",    "Text_close", "Button_cancel"};
bool isExit(const Node* widget) {
    if (widget->name() == "Button_up") return widget->parent()->name() != "Node_bottom_friend";  // unhides the controls
    if (widget->name() == "Button_visit")
        return widget->parent()->name() == "Node_top_friendr";  // leads home from a friend's restaurant
    return std::ranges::count(exits, widget->name()) > 0;
}

// Buttons tempt more than pictures and lists, exits least.
double dullness(const Node& widget) { return isExit(&widget) ? 4 : dynamic_cast<const Button*>(&widget) ? 0.2 : 1; }

// The path of the widget without the numbers of rows: the same in every row of a list.
std::string kindOf(const Node& widget) {
    std::string path = pathOf(widget);
    for (std::size_t row = 0; (row = path.find("/FileNode_", row)) != path.npos;) {
        row += std::size("FileNode_");
        path.erase(row, path.find_first_not_of("0123456789", row) - row);
    }
    return path;
}

// Screens that the monkey would seldom reach by chance. It opens them straight from the main screen.
const std::function<void()> entrances[] = {
    Ways::league,
    Ways::playerInformation,
    Ways::mailbox,
    Ways::chapters,
    Ways::management,
    Ways::arranging,
    Ways::furnitureShop,
    Ways::recipeBook,
    Ways::market,
    Ways::petCollection,
    Ways::recruitment,
    Ways::missions,
    Ways::activities,
    Ways::ranking,
    Ways::adverts,
    Ways::friends,
    Ways::chat,
    Ways::diamondShop,
    Ways::presents,
    Ways::giftShop,
    [] { Ways::recipeDevelopment(taught::firstDish); },
    [] { Ways::petDetail(taught::pets[0]); },
    [] { Ways::management(ManageTab::menu); },
};

// Things that take several right taps in a row. Where a name is shown several times, any of them is tapped.
struct Errand {
    std::function<void()> open;
    std::vector<std::string_view> taps;
};
const Errand errands[] = {
    {Ways::league, {"Image_add", "Button_add", "Button_onsale", "Button_sure"}},
    {Ways::furnitureShop, {"CheckBox_dishi", "Button_buy", "CheckBox_gouwuche", "Button_sellout"}},
    {Ways::furnitureShop, {"CheckBox_cangku", "Button_sellout"}},
    {Ways::friends, {"Image_head", "Button_visit", "Button_up", "sButton_sale"}},
    {[] { Ways::recipeDevelopment(taught::secondDish); }, {"Button_sure", "Button_save", "Image_bg", "Panel_name"}},
};

// Lists every text and picture that is shown, by its path.
void describe(const Node& node, std::vector<std::string>& lines) {
    if (!node.isVisible()) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) lines.push_back(pathOf(node) + ' ' + label->text());
    if (const auto* image = dynamic_cast<const Image*>(&node)) lines.push_back(pathOf(node) + ' ' + image->path());
    for (const auto& child : node.children()) describe(*child, lines);
}

std::vector<std::string> without(std::vector<std::string> lines, std::vector<std::string> others) {
    std::ranges::sort(lines);
    std::ranges::sort(others);
    std::vector<std::string> rest;
    std::ranges::set_difference(lines, others, std::back_inserter(rest));
    return rest;
}

// The server writes to std::cerr only when one of its own promises is broken.
struct ServerErrors {
    ~ServerErrors() { std::cerr.rdbuf(usual); }

    std::ostringstream written;
    std::streambuf* usual = std::cerr.rdbuf(written.rdbuf());
};

struct Outing {
    Country edition;
    Size screen;

    friend void PrintTo(const Outing& outing, std::ostream* out) { *out << editionOf(outing.edition).name; }
};
std::vector<Outing> outings() {
    constexpr Size screens[] = {{1560, 720}, {1200, 800}, {1200, 900}};
    std::vector<Outing> all;
    for (const Country edition : eachEdition()) all.push_back({edition, screens[all.size() % std::size(screens)]});
    return all;
}

class Monkey : public Played, public testing::WithParamInterface<Outing> {
protected:
    const int seed = fromEnvironment("MONKEY_SEED", 1);

    Monkey()
        : Played({.edition = GetParam().edition,
                  .screen = GetParam().screen,
                  .tutorial = true,
                  .time = SteppedServer::usualStart + fromEnvironment("MONKEY_SEED", 1),
                  .entered = false}) {
        longFrame = 0.25;
        platform.browser = [](const std::string&) { return true; };
        network.refuses = [this] { return refusing && oneIn(3); };
        agreeToTerms();
        waitFor("Image_start");
    }

    // Everything that a new account has and sees on this device, with a server that has no players yet.
    std::vector<std::string> portraitOfNewAccount() {
        note("another account");
        const auto delay = std::exchange(network.delay, {});  // random delays would change times and what has arrived
        server.startOver();
        server.newPlayers = [](save::Player& player) { player.mutable_info()->set_guide(CTGuide::Finished); };
        for (const char* lesson : CTGuide::lessons) settings.set(lesson, int{CTGuide::Finished});
        settings.set("myDuan", 1);  // like the lessons, this setting and the next belong to the device
        settings.remove("is_show_barrage");
        settings.set("user_id", "second");
        if (firstServer) settings.set("last_server", firstServer);
        MyApp->restart();
        step();
        enter("Second");
        firstServer = RoleData->server_id;

        std::vector<std::string> lines;
        for (const auto& [what, value] : clientState()) lines.push_back(what + ' ' + value);
        describe(*loop().scene(), lines);
        for (const auto& open : entrances) {
            const std::vector<Ref<Node>> before = loop().scene()->children();
            open();
            settle();
            for (int frames = 0; frames < 30; ++frames) step();  // files are fetched one after the other
            for (const Ref<Node>& layer : std::vector(loop().scene()->children())) {
                if (std::ranges::count(before, layer) || !dynamic_cast<ScreenLayer*>(layer.get())) continue;
                describe(*layer, lines);
                layer->removeFromParent();
            }
        }
        network.delay = delay;
        return lines;
    }

    // Plays through the tutorial. Between two taps on what the hand shows, anything may happen.
    void stumbleThroughTutorial() {
        server.newPlayers = nullptr;
        startClient(Device::empty);
        enter();
        while (!isFree() && !HasFailure()) {
            playMoves(4);
            followToNextStep();
        }
        findWayHome();
    }

    void playRound(std::size_t round) {
        if (round % 4 == 0) makeRich(), stayUntil(12);  // the league is open by day
        findWayHome();
        if (round % 4 == 0) {
            run(errands[round / 4 % std::size(errands)]);
        } else if (round % 4 != 3) {
            const std::size_t entrance = nextEntrance++ % std::size(entrances);
            note(formatted("entrance {}", entrance));
            entrances[entrance]();
            step(0.3);
        }
        playMoves(movesARound);
        findWayHome();
        if (oneIn(15)) logInAgain();
    }

private:
    bool oneIn(int cases) { return upTo(cases) == 0; }
    int upTo(std::size_t bound) { return static_cast<int>(dice() % bound); }
    Vec2 anywhere() { return {1.0 * upTo(int(GetParam().screen.width)), 1.0 * upTo(int(GetParam().screen.height))}; }

    // ---- the player's means ----

    // Gives the player what he needs to open everything that levels and prices would keep shut.
    void makeRich() {
        note("riches");
        server.happen(playerId(), [this](Visit& visit) {
            const Tables& tables = visit.game.tables;
            if (visit.player.restaurant().level() < 9) {
                while (visit.player.restaurant().level() < 9) ::give(visit, PROP_SCENE_EXP_ID, 500);
                while (visit.player.info().level() < 15) ::give(visit, PROP_EXP_ID, 500);
            }
            for (const auto& prop : tables.st_prop) {
                if (prop.config_id == PROP_EXP_ID || prop.config_id == PROP_SCENE_EXP_ID) continue;
                if (prop.config_id < PROP_PACK)
                    ::give(visit, prop.config_id, prop.config_id == PROP_GOLD_ID ? 500000 : 3000);
                if (prop.config_id > PROP_PACK && oneIn(3)) ::give(visit, prop.config_id, 60);
            }
            for (const auto& menu : tables.st_menu)
                if (!oneIn(4) && !findDish(visit.player, menu.menu_id, 1)) grant(visit, RW_MENU, menu.menu_id, 1);
            for (const auto& material : tables.st_menu_material)
                if (!oneIn(8)) grant(visit, RW_MATERIALS, material.config_id, int(3 * day));
            grant(visit, RW_ADORN, taught::table, 2);
            auto& own = visit.saved<save::Friends>();
            if (own.friends().empty()) {
                const int neighbour = neighbours(visit.transaction).back();
                own.add_friends(neighbour);
                visit.other(neighbour).saved<save::Friends>().add_friends(visit.player_id);
            }
        });
    }

    // Takes the player's money on the server. The client isn't told, so the server refuses what looks affordable.
    void emptyPockets() {
        server.edit(playerId(), [](save::Player& player) {
            player.clear_props();
            player.mutable_info()->set_gold(0);
            player.mutable_info()->set_pink_diamond(0);
            player.mutable_info()->set_blue_diamond(0);
        });
    }

    // ---- moves and mishaps ----

    void playMoves(int count) {
        for (int move = 0; move < count; ++move) {
            if (oneIn(20)) causeMishap();
            if (mishapLasts > 0 && --mishapLasts == 0) mendNetwork();
            makeMove();
            letTimePass();
            if (move > 5 && !RoleData->has_login && oneIn(3)) break;  // the launch scene is soon explored
        }
        mendNetwork();
    }

    void causeMishap() {
        const struct {
            const char* name;
            int weight;
            std::function<void()> happen;
        } mishaps[] = {
            {"late replies", 8, [this] { network.holdsReplies = true; }},
            {"late requests", 3, [this] { network.holdsRequests = true; }},
            {"refusals", 8, [this] { refusing = true; }},
            {"a cut", 4, [this] { cutConnection(); }},
            {"no network", 2, [this] { network.reachable = false; }},
            {"the server restarts", 1, [this] { server.restart(); }},
            {"another device", 2, [this] { comeInElsewhere(); }},
            {"empty pockets", 1, [this] { emptyPockets(); }},
            {"a long look", 3, [this] { pass(20); }},
            {"a nap", 2, [this] { sleep(upTo(3 * std::size_t(hour))); }},
            {"midnight", 2, [this] { stayOverMidnight(); }},
        };
        int lot = upTo(36);
        for (const auto& [name, weight, happen] : mishaps) {
            if ((lot -= weight) >= 0) continue;
            note(name);
            mishapLasts = 1 + upTo(6);
            return happen();
        }
    }
    void comeInElsewhere() {
        if (!RoleData->has_login) return;
        wire::CLogin login = sent<wire::CLogin>().back();
        login.set_user_id(RoleData->user_id);
        Player(server).ask<wire::SLogin>(login);
    }
    void mendNetwork() { network.reachable = true, network.holdsReplies = network.holdsRequests = refusing = false; }

    void sleep(double seconds) {
        MyApp->onEnterBackground();
        jump(seconds);
        MyApp->onBackToForeground();
    }
    void stayUntil(double hourOfDay) {
        const auto sinceMidnight = (server.now() - at({2024, 1, 1}, GetParam().edition)) % std::int64_t(day);
        sleep(std::fmod(day + hourOfDay * hour - double(sinceMidnight), day));
    }
    void stayOverMidnight() {
        stayUntil(24 - 3 / hour);
        pass(5);
        if (oneIn(2)) stayUntil(10);
    }

    // ---- the finger ----

    // Chooses the next widget. What the monkey has touched least tempts it most, so that it gets everywhere.
    Node* temptation() {
        Node* chosen = nullptr;
        double leastWorn = 0;
        for (Node* widget : reachable()) {
            const double worn = (touched[kindOf(*widget)] + dullness(*widget)) * (1 + upTo(100) / 25.0);
            if (!chosen || worn < leastWorn) chosen = widget, leastWorn = worn;
        }
        return chosen;
    }

    void makeMove() {
        if (loop().keyboard.receiver() && oneIn(2)) return typeSomething();
        Node* widget = oneIn(10) ? nullptr : temptation();
        const Vec2 point = widget ? middle(*widget) : anywhere();
        const std::string what = widget ? pathOf(*widget) : formatted("{} {}", point.x, point.y);
        const int lot = upTo(40);
        if (lot < 2) return pressKey();
        if (lot < 5) return note("drag " + what), dragAt(point, anywhere(), oneIn(3) ? 0.7 : 0);
        if (lot < 6) return note("hold " + what), holdAt(point, 0.8);
        if (lot < 7) return note("wheel " + what), loop().dispatcher.wheel(point, upTo(9) - 4);
        if (lot < 9) return tapWithTwoFingers(point, what);
        if (widget) ++touched[kindOf(*widget)];
        note("tap " + what);
        tapAt(point);
        if (lot < 12) note("again"), tapAt(point);
    }

    // Doesn't press a key while the game asks for a second press to leave: that would end the game, and hide that a
    // screen has no way out.
    void pressKey() {
        if (QvExitTip::isShown()) return;
        if (oneIn(2)) return note("escape"), pressBack();
        note("back");
        platform.call("android_back");
    }

    void run(const Errand& errand) {
        errand.open();
        for (const std::string_view name : errand.taps) {
            std::vector<Node*> found;
            if (!playUntil([&] { return !(found = reachable({name})).empty(); }, 4)) continue;
            pass(0.5);
            if ((found = reachable({name})).empty()) continue;
            const Node& widget = *found[upTo(found.size())];
            note("errand " + pathOf(widget));
            tapAt(middle(widget));
            letTimePass();
        }
        pass(1);
    }

    void tapWithTwoFingers(Vec2 first, const std::string& what) {
        const Node* other = temptation();
        const Vec2 second = other ? middle(*other) : anywhere();
        note("two fingers " + what + " " + (other ? pathOf(*other) : ""));
        loop().dispatcher.fingerDown(1, second);
        tapAt(first);
        loop().dispatcher.fingerUp(1);
    }

    void typeSomething() {
        const std::string words[] = {"7",  "0",      "-1",      "99999999999999999999", "Mia", "콩콩분식", "%s%d%n",
                                     "  ", "ねこ貓", "<b>&\"'", std::string(300, 'w')};
        const std::string& word = words[upTo(std::size(words))];
        note("type " + word.substr(0, 20));
        loop().keyboard.receiver()->typed(word);
        if (TextReceiver* field = loop().keyboard.receiver()) field->pressed(static_cast<Key>(upTo(7)));
    }

    // Lets a few frames pass or none, so that the monkey sometimes doesn't wait until everything has come to rest.
    void letTimePass() {
        for (int frames = upTo(4); frames > 0; --frames) step(0.2);
        if (loop().hasEnded()) note("the game is started again"), mendNetwork(), startClient();
        reportComplaints();
        if (tells) tellOfNewScreens(*loop().scene());
    }

    // ---- what must hold ----

    bool isHome() const {
        return reachable({"Button_set", "Button_manadge"}).size() == 2 && loop().dispatcher.isEnabled() &&
               NetEngine->checkWaitingCount();
    }

    static int guide() { return RoleData->player_info.guide; }
    // Japan's tutorial ends with a lesson, which the player may begin whenever he likes.
    static bool isFree() { return RoleData->has_login && guide() >= CTGuide::TwoLevel_Guide; }

    void followToNextStep() {
        const int from = guide();
        for (int tries = 0; tries < 400; ++tries) {
            if (RoleData->has_login && (guide() != from || isFree())) return;
            if (from == CTGuide::UpLevel_Guide && RoleData->player_info.ct_level < 2) give(PROP_SCENE_EXP_ID, 20);
            tryWayOut();
        }
        ADD_FAILURE() << "the tutorial is stuck at " << from << ". The player sees: " << seen() << trail();
    }

    void findWayHome() {
        for (int tries = 0; tries < 600; ++tries) {
            if (tries == 200) touched.clear();  // it may have grown tired of the button that leads out
            if (isHome()) {
                EXPECT_TRUE(MyApp->isFinshClose) << "the back key is locked" << trail();
                return;
            }
            tryWayOut();
        }
        ADD_FAILURE() << "no way back to the main screen. The player sees: " << seen() << trail();
        logInAgain();
    }

    // Looks for a way out as a person would: where the hand points, by what looks like an exit, or else by trying.
    void tryWayOut() {
        auto ways = reachable();
        std::erase_if(ways, [](const Node* way) {
            return !isExit(way) && way->name() != "Button_YES" && way->name() != "Button_OK";
        });
        const auto hands = findAll("GuideHand");
        if (!hands.empty() && !oneIn(4)) {
            note("on by the hand");
            tapAt(hands[upTo(hands.size())]->worldPosition());
        } else if (shows("Image_next") && !oneIn(4)) {
            note("on with the talk");
            tapAt(middleOf("Image_next"));
        } else if (!ways.empty() && !oneIn(5)) {
            const Node& way = *ways[upTo(ways.size())];
            note("out by " + pathOf(way));
            tapAt(middle(way));
        } else if (!RoleData->has_login && shows("Image_start")) {
            logInAgain();
        } else if (oneIn(2)) {
            note("out by a tap beside");
            tapAt({5, 5});
        } else {
            makeMove();
        }
        step(0.3);
        letTimePass();
    }

    // Chooses the server and the name, as the monkey may have picked a server that is closed, and can't think of a
    // name.
    void logInAgain() {
        note("a new login");
        settings.set("last_server", firstServer);
        step();
        startClient();
        enter(formatted("Ape{}", upTo(10000)));
    }

    void reportComplaints() {
        std::vector<std::string> lines = std::exchange(log.lines, {});
        std::erase_if(lines, [](const std::string& line) { return !isComplaint(line); });
        if (!serverErrors.written.view().empty()) lines.push_back("server: " + serverErrors.written.str());
        serverErrors.written.str("");
        for (const std::string& line : lines) {
            if (reported.insert(line).second) ADD_FAILURE() << line << trail();
        }
    }

    void tellOfNewScreens(const Node& node) {
        if (dynamic_cast<const ScreenLayer*>(&node) && screens.insert(typeid(node).name()).second)
            std::cout << "new screen " << typeid(node).name() << std::endl;
        for (const auto& child : node.children()) tellOfNewScreens(*child);
    }

    void note(const std::string& move) {
        if (tells) std::cout << move << std::endl;
        moves.push_back(move);
        if (moves.size() > movesRemembered) moves.pop_front();
    }
    std::string trail() const {
        std::string text = formatted("\nThe last moves, of seed {}:", seed);
        for (const std::string& move : moves) text += "\n  " + move;
        return text;
    }

    const bool tells = fromEnvironment("MONKEY_TELLS", 0);
    std::mt19937 dice{static_cast<unsigned>(seed * 3 + static_cast<int>(GetParam().edition))};
    std::map<std::string, int> touched;  // how often each kind of widget was touched
    std::deque<std::string> moves;
    std::set<std::string> reported, screens;
    ServerErrors serverErrors;
    int firstServer = 0;
    std::size_t nextEntrance = 0;
    bool refusing = false;
    int mishapLasts = 0;  // for how many more moves the mishap lasts
};

TEST_P(Monkey, BreaksNothingAndAlwaysFindsAWayOut) {
    const auto onNewDevice = portraitOfNewAccount();
    stumbleThroughTutorial();
    for (int round = 0; round < fromEnvironment("MONKEY_ROUNDS", usualRounds); ++round) playRound(round);

    const auto afterMonkey = portraitOfNewAccount();
    EXPECT_THAT(without(afterMonkey, onNewDevice), testing::IsEmpty()) << "is left of the monkey's account";
    EXPECT_THAT(without(onNewDevice, afterMonkey), testing::IsEmpty()) << "is kept from the next account";
}

INSTANTIATE_TEST_SUITE_P(Editions, Monkey, testing::ValuesIn(outings()),
                         [](const auto& outing) { return std::string(editionOf(outing.param.edition).name); });

}  // namespace
