// Somebody publishes updates with nothing but tools/publish. His friends come at any time, with any version.
#include <cstdlib>
#include <filesystem>

#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/HotUpdater/Manifest.h"
#include "app/public/QvFileUtils.h"
#include "app/texts/LoginTexts.h"
#include "engine/files/Files.h"
#include "engine/ui/Layout.h"
#include "rules/Ids.h"
#include "server/save.pb.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {

constexpr int tableOnSale = 1003;
constexpr const char* picture = "UI/MainUI/MainUI_payBtn1.png";
constexpr const char* otherPicture = "UI/MainUI/MainUI_payBtn2.png";  // of the same size
constexpr const char* mailbox = "MailUI/Node_mail";

void copy(const std::string& from, const std::string& to) {
    fs::create_directories(fs::path(to).parent_path());
    fs::copy(from, to, fs::copy_options::recursive);
}

// A clone of the project, in which somebody changes files and publishes the changes.
struct Host {
    Host() {
        copy(PROJECT_ROOT "/res", root.path + "res");
        fs::create_directory(root.path + "update");
        run("git init -q");
        commit();
    }

    void commit() { run("git add . && git -c user.name=a -c user.email=a@b commit -qm changed"); }

    void change(const std::string& file, const std::string& from, const std::string& to) {
        std::string text = files.read(root.path + "res/" + file);
        const auto place = text.find(from);
        ASSERT_NE(place, text.npos) << file << " has no " << from;
        files.write(root.path + "res/" + file, text.replace(place, from.size(), to));
    }

    // Copies the present state for a server: its updates, and the tables with its prices. Returns the copy's folder.
    std::string keep(const std::string& name) {
        const std::string kept = root.path + name;
        copy(root.path + "update", kept + "/update");
        copy(root.path + "res/data", kept + "/res/data");
        copy(PROJECT_ROOT "/server/activity", kept + "/server/activity");
        return kept;
    }
    std::string publish(const std::string& name) {
        EXPECT_TRUE(run(PUBLISH " --root . update >/dev/null"));
        return keep(name);
    }

    bool run(const std::string& command) const {
        return std::system(("cd " + root.path + " && " + command).c_str()) == 0;
    }

    TemporaryFolder root;
};

struct Updates : Played {
    Updates() : Played({.entered = false}) {}

    void serve(const std::string& kept) {
        server.updates = kept + "/update";
        server.root = kept;
        server.restart();
    }
    void startAndAnswer(const char* button) {
        startClient();
        tap(button);
    }
    void update() {
        startAndAnswer("Button_YES");
        enter();
    }
};

TEST_F(Updates, EverybodyEndsUpOnTheNewestWithAllThatIsHis) {
    Host host;
    const std::string none = host.keep("none");
    const std::string before = files.read(PROJECT_ROOT "/build/pictures/res/" + std::string(picture));

    host.change("data/st_shop.json", R"("item_id": 1010202, "item_number": 1, "price_type": 1, "price": 5000)",
                R"("item_id": 1010202, "item_number": 1, "price_type": 1, "price": 4000)");
    host.change("data/language.json", R"("get_succeed": "받았어요.")", R"("get_succeed": "잘 받았어요!")");
    host.change("layouts/MailUI/Node_mail.xml", "</Node>\n</Node>", "</Node>\n<Node name='first'/></Node>");
    copy(BUILD_ROOT "/pictures/res/" + std::string(otherPicture), host.root.path + "res/" + picture);
    host.publish("cut off");
    fs::remove(host.root.path + "update/version.manifest");  // as if the disk had been full by then
    const std::string first = host.publish("first");

    // The next update is lost with the host's disk. A new clone and a copy of the updates take its place.
    host.change("data/language.json", "잘 받았어요!", "잃어버렸어요.");
    const std::string lost = host.publish("lost");
    host.change("data/language.json", "잃어버렸어요.", "잘 받았어요!");
    host.run("rm -r update && cp -r first/update . && git checkout -q res/project.manifest");

    // The project is developed further, and its next state reaches the host as well.
    const std::string newer = host.root.path + "newer/";
    copy(PROJECT_ROOT "/res", newer + "res");
    const std::string layout = files.read(newer + "res/layouts/MailUI/Node_mail.xml");
    files.write(newer + "res/layouts/MailUI/Node_mail.xml",
                std::string(layout).insert(layout.rfind("</Node>"), "<Node name='newer'/>"));
    host.change("layouts/MailUI/Node_mail.xml", "<Node name='first'/>", "<Node name='first'/><Node name='newer'/>");
    host.commit();

    host.change("data/st_shop.json", R"("price": 4000)", R"("price": 6000)");
    host.change("data/language.json", "잘 받았어요!", "고마워요!");
    fs::remove(host.root.path + "res/" + picture);
    const std::string second = host.publish("second");

    const struct {
        const char* who;
        std::function<void()> comes;  // what he does from the first update to the second
    } friends[] = {
        {"was playing",
         [&] {
             serve(first);
             give(PROP_GOLD_ID, 1);
             update();
             serve(second);
             give(PROP_GOLD_ID, 1);
             update();
         }},
        {"stood at the door",
         [&] {
             startClient();
             waitFor("Image_start");
             serve(second);
             tap("Image_start");
             tap("Button_OK");
             tap("Button_YES");
             enter();
         }},
        {"skipped the first",
         [&] {
             endClient();
             serve(second);
             update();
         }},
        {"was interrupted",
         [&] {
             serve(first);
             startClient();
             waitFor("Button_YES");
             network.holdsReplies = true;
             tap("Button_YES");
             pass(1);
             endClient();
             network.holdsReplies = false;
             serve(second);
             update();
         }},
        {"has what was lost",
         [&] {
             serve(lost);
             update();
             serve(second);
             update();
         }},
        {"refused",
         [&] {
             serve(first);
             startAndAnswer("Button_NO");
             serve(second);
             startAndAnswer("Button_NO");
             tap("Button_update");
             tap("Button_YES");
             enter();
         }},
        {"is the host",
         [&] {
             serve(second);
             program = host.root.path;
             restartClient();  // nothing is asked
         }},
        {"has a newer program",
         [&] {
             serve(first);
             update();
             pass(minute);  // in the game, so the update has proved itself
             const std::string proved = QvFileUtilsModule::getDownloadPath() + "/proved";
             EXPECT_TRUE(files.exists(proved));
             files.write(proved, "by the program before");
             program = newer;
             startAndAnswer("Button_OK");
             waitUntilGone("Button_OK");
             EXPECT_EQ(dialogs.back(), Language->updater.put_aside);
             tap("Image_start");
             tap("Button_OK");
             EXPECT_EQ(dialogs.back(), Language->updater.other_tables);
             waitFor("MainScene");
             EXPECT_TRUE(layouts.build(mailbox).root->descendant("newer"));
             serve(second);
             update();
         }},
    };
    for (const auto& [who, comes] : friends) {
        SCOPED_TRACE(who);
        program = PROJECT_ROOT;
        server.startOver();
        serve(none);
        restartClient(Device::empty);
        give(PROP_GOLD_ID, 777);
        const auto gold = RoleData->player_info.gold;
        comes();

        EXPECT_EQ(RoleData->player_info.name, restaurantName);
        EXPECT_GE(RoleData->player_info.gold, gold);
        EXPECT_EQ(ConfigData->st_shop.find(1, tableOnSale)->price, 6000);
        EXPECT_EQ(RoleData->data_md5, RoleData->sdata_md5) << "the server sells by other tables";
        EXPECT_EQ(Language->get_succeed, "고마워요!");
        EXPECT_TRUE(layouts.build(mailbox).root->descendant("first"));
        EXPECT_EQ(files.read(picture), before) << "the picture was taken back";
    }
}

// The server has the tables of the newly built program, but still offers the update for the previous one.
TEST_F(Updates, AnUpdateOfAnOlderStateHidesNoPricesOfANewerOne) {
    Host host;
    const std::string none = host.keep("none");
    const std::string sold = R"("item_id": 1010202, "item_number": 1, "price_type": 1, "price": )";
    host.change("data/st_shop.json", sold + "5000", sold + "4000");
    const std::string older = host.publish("older");
    host.change("data/st_shop.json", sold + "4000", sold + "6000");
    const std::string newer = host.keep("newer");
    const auto price = [] { return ConfigData->st_shop.find(1, tableOnSale)->price; };
    const auto startAgainAfter = [this](const char* button) {
        startAndAnswer("Image_start");
        tap(button);
        enter();
    };

    serve(none);
    restartClient(Device::empty);
    serve(older);
    update();
    EXPECT_EQ(price(), 4000);

    endClient();
    serve(newer);
    files.write(host.root.path + "res/project.manifest", files.read(PROJECT_ROOT "/res/project.manifest"));
    program = host.root.path;
    startAgainAfter("Button_OK");
    EXPECT_EQ(price(), 6000);
    EXPECT_EQ(dialogs.back(), Language->updater.put_aside);
    restartClient();
    EXPECT_EQ(price(), 6000) << "it is still offered";

    endClient();
    serve(older);
    startAgainAfter("Button_YES");
    EXPECT_EQ(price(), 4000) << "the server has gone back";
}

// The update lacks what the project itself has changed. So even with it, the player has other tables than the server
// until he pulls.
TEST_F(Updates, WhoComesBeforeHePullsHasThemOnceHeHasPulledATable) {
    Host host;
    const std::string none = host.keep("none");
    const TemporaryFolder clone;
    host.run("git clone -q . " + clone.path);
    host.change("data/st_mall.json", R"("price": )", R"("price": 1)");
    host.commit();
    host.change("data/st_shop.json", R"("price": 5000)", R"("price": 4000)");
    const std::string published = host.publish("published");

    serve(none);
    program = clone.path;
    restartClient(Device::empty);
    serve(published);
    startAndAnswer("Button_YES");
    tap("Image_start");
    tap("Button_OK");
    EXPECT_EQ(dialogs.back(), Language->updater.put_aside);
    waitUntilGone("Button_OK");
    tap("Image_start");
    tap("Button_OK");
    EXPECT_EQ(dialogs.back(), Language->updater.other_tables);
    waitFor("MainScene");

    endClient();
    ASSERT_TRUE(host.run("git -C " + clone.path + " pull -q"));
    update();
    EXPECT_EQ(RoleData->data_md5, RoleData->sdata_md5);
}

// Somebody who has named the commit once, when there was nothing else to publish, needn't name it again.
TEST_F(Updates, BeginAtTheCommitThatWasNamedLast) {
    Host host;
    host.change("data/st_shop.json", R"("price": 5000)", R"("price": 4000)");
    host.publish("older");
    const std::string offered = files.read(host.root.path + "update/version.manifest");
    host.publish("once more, since what came behind it had failed");
    EXPECT_EQ(files.read(host.root.path + "update/version.manifest"), offered);
    host.run("git stash -q");
    host.change("data/language.json", "%d월 %d일", "%d. %d.");
    host.commit();
    host.run("git stash pop -q");
    EXPECT_TRUE(host.run(PUBLISH " --root . update HEAD >/dev/null"));
    host.change("data/st_shop.json", R"("price": 4000)", R"("price": 6000)");
    EXPECT_TRUE(host.run(PUBLISH " --root . update >said"));
    const std::string said = files.read(host.root.path + "said");
    EXPECT_NE(said.find("st_shop.json"), std::string::npos);
    EXPECT_EQ(said.find("language.json"), std::string::npos) << said;
}

// The host may have only an older package left, while players already have a later one.
TEST_F(Updates, ReachWhoeverHasALaterOneThatIsLost) {
    Host host;
    const std::string none = host.keep("none");
    host.change("data/st_shop.json", R"("price": 5000)", R"("price": 4000)");
    const std::string first = host.publish("first");
    copy(BUILD_ROOT "/pictures/res/" + std::string(picture), host.root.path + "res/" + otherPicture);
    std::string newest = versionOf(host.publish("lost") + "/update/version.manifest");
    const std::string unpacked = "git checkout -q res && python3 -m zipfile -e update/*.zip .";
    const struct {
        std::string package, change, takenBack;
    } cases[] = {
        {first, "rm -r res/UI", ""},
        {none, "git checkout -q res/data", ""},
        {first, unpacked, ""},  // in a new clone
        {first, "git checkout -q res && sed -i 's/ 20000, / 10000, /' res/data/st_shop.json",
         "  res/data/st_shop.json\n"},
        {first, unpacked + " && git checkout -q res/data", "  res/data/st_shop.json\n"},
    };
    for (const auto& [package, change, takenBack] : cases) {
        SCOPED_TRACE(change);
        EXPECT_TRUE(host.run("rm -r update && cp -r " + package + "/update . && " + change));
        EXPECT_TRUE(host.run(PUBLISH " --root . update >said"));
        const std::string offered = versionOf(host.root.path + "update/version.manifest");
        EXPECT_TRUE(isNewerVersion(offered, std::exchange(newest, offered))) << offered;
        std::string said = files.read(host.root.path + "said");
        said.erase(0, said.find("Taken back"));
        said.erase(0, said.find('\n') + 1);
        EXPECT_EQ(said, takenBack);
    }
}

// The host goes on in a new clone without his earlier changes, and the players have built a newer state.
TEST_F(Updates, NameTheFilesThatLackWhatTheLastOneHadChanged) {
    Host host;
    const std::string art = BUILD_ROOT "/pictures/res/", res = host.root.path + "res/";
    const std::string shop = "data/st_shop.json", language = "data/language.json", japanese = "lang/Japan.po",
                      terms = "terms/Korea/terms.txt", layout = "layouts/MailUI/Node_mail.xml";
    host.change(shop, R"("price": 5000)", R"("price": 4000)");
    host.change(language, "받았어요.", "잘 받았어요!");
    host.change(japanese, "msgstr \"%d位\"\n", "msgstr \"%d位\"\n\nmsgid \"new\"\nmsgstr \"新\"\n");
    host.change(terms, "\n", "\n\n");
    host.change(layout, "</Node>\n</Node>", "</Node>\n<Node name='first'/></Node>");
    copy(art + otherPicture, res + picture);
    copy(art + picture, res + otherPicture);
    host.publish("last");

    host.run("git checkout -q res && rm -r res/UI");
    host.change(layout, "</Node>\n</Node>",
                "</Node>\n<Node name='first'/></Node>");  // a player who builds this state has that, and more
    host.change(layout, "251 216", "250 216");
    host.commit();
    host.change(shop, R"("price": 20000)", R"("price": 30000)");  // next to the line that the last update had changed
    host.change(language, "받았어요.", "고마워요!");
    host.change(japanese, "msgstr \"%d～%d位\"", "msgstr \"%d~%d位\"");
    fs::remove(res + terms);
    files.write(res + picture, files.read(art + otherPicture) + "changed further");
    EXPECT_TRUE(host.run(PUBLISH " --root . update HEAD >said"));
    const std::string said = files.read(host.root.path + "said");
    EXPECT_EQ(said.substr(std::min(said.size(), said.find(".zip:\n"))), ".zip:\n  res/" + std::string(otherPicture) +
                                                                            "\n  res/" + shop + "\n  res/" + japanese +
                                                                            "\n  res/" + terms + "\n");
}

// Each of these mistakes would have cost the players a button, a sound or the game.
TEST_F(Updates, WhatIsBrokenIsNotPublished) {
    Host host;
    const std::string res = host.root.path + "res/", art = BUILD_ROOT "/pictures/res/";
    const std::string wide = files.read(art + "UI/MainUI/SZ_diban.png");
    std::string huge = wide;
    huge.replace(16, 8, "\0\0\x4e\x20\0\0\x4e\x20", 8);  // 20,000 pixels a side
    const struct {
        const char *file, *from;  // no `from`: `to` is the whole file
        std::string to;
        const char* said;
    } mistakes[] = {
        {"UI/MainUI/MainUI_payBtn1.png", nullptr, "no picture", "res/UI/MainUI/MainUI_payBtn1.png is"},
        {"UI/MainUI/MainUI_payBtn1.png", nullptr, huge, "res/UI/MainUI/MainUI_payBtn1.png is"},
        {"UI/MainUI/MainUI_payBtn1.png", nullptr, wide, "res/UI/MainUI/MainUI_payBtn1.png has"},
        {"UI/MainUI_payBtn1.png", nullptr, files.read(art + picture), "res/UI/MainUI_payBtn1.png replaces no"},
        {"sound/new.mp3", nullptr, "no sound", "res/sound/new.mp3 is"},
        {"layouts/MailUI/Node_mail.xml", "src=\"", "src=\"UI/gone", "res/layouts/MailUI/Node_mail.xml:"},
        {"layouts/MailUI/Node_mail.xml", "</Node>\n</Node>", "</Node>\n", "res/layouts/MailUI/Node_mail.xml:"},
        {"data/language.json", "\"get_succeed\": ", "\"get_succeed\" ", "res/data/language.json:"},
        {"data/language.json", "%d월 %d일", "%d월", "language.json, "},
        {"data/st_mall.json", "\"price\": ", "\"price\": -", "res/data/st_mall.json:"},
        {"data/st_const_data.json", "_price\", \"value\": \"", "_price\",\n\"value\": \"-",
         "res/data/st_const_data.json:"},
        {"lang/Japan.po", "msgstr \"%d位\"", "msgstr \"%d位", "res/lang/Japan.po:"},
        {"lang/China.po", "msgstr \"第%d名\"", "msgstr \"第\\d名\"", "res/lang/China.po:"},
        {"lang/Japan.po", "msgstr \"%d位\"", "msgstr \"%s位\"", "res/lang/Japan.po:"},
        {"terms/Korea/terms.txt", "\n", "\n<<<<<<< Updated upstream\n", "res/terms/Korea/terms.txt:2:"},
    };
    for (const auto& [file, from, to, said] : mistakes) {
        SCOPED_TRACE(std::string(file) + " " + said);
        from ? host.change(file, from, to) : void(files.write(res + file, to));
        EXPECT_FALSE(host.run(PUBLISH " --root . update 2>said"));
        EXPECT_NE(files.read(host.root.path + "said").find(said), std::string::npos)
            << files.read(host.root.path + "said");
        EXPECT_FALSE(files.exists(host.root.path + "update/version.manifest"));
        host.run("git checkout -q . && git clean -qfd res");
    }
    host.change("data/st_shop.json", R"("price": 5000)", R"("price": 4000)");
    EXPECT_FALSE(host.run(PUBLISH " --root . res 2>/dev/null")) << "no server looks there";
}

}  // namespace
