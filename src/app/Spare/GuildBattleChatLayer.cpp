#include "app/Spare/GuildBattleChatLayer.h"

#include "app/Chat/ChatContentNode.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/events/ChatEvents.h"
#include "app/net/NetEngine.h"
#include "app/texts/ToolkitTexts.h"
#include "chat.pb.h"

using namespace engine;

namespace {

constexpr double slideTime = 0.3, slidOut = -771;
constexpr double reportWidth = 466;
constexpr int chatTab = 2;

// Lists fights and skills by time, as if they were chat lines that the player wrote. A tap on a fight asks for its
// replay.
class GuildReportContent : public ChatContentNode {
public:
    GuildReportContent(const ScrollView& placeholder, std::shared_ptr<DyGuildWar> war)
        : ChatContentNode(placeholder, reportWidth), war(std::move(war)) {
        getShowRepots();
        listenTo(*this, QvEvent::GuildBattleGetResults, [this] {
            getShowRepots();
            resetChatMessage();
        });
    }

private:
    using Fight = DyGuildWar::Fight;

    void getShowRepots() {
        std::multimap<std::int64_t, std::pair<std::string, std::optional<Fight>>> byTime;
        for (const auto& fight : war->my_results) byTime.insert({fight.time_stamp, {getReportInfo(fight), fight}});
        for (const auto& skill : war->use_skills) byTime.insert({skill.time_stamp, {getSkillInfo(skill), {}}});
        const auto& me = RoleData->player_info;
        reports.clear();
        fights.clear();
        for (const auto& [time, report] : byTime) {
            reports.push_back({me.player_id, me.name, me.level, me.icon_id});
            reports.back().type = chats::warReport;
            reports.back().talk = report.first;
            fights.push_back(report.second);
        }
    }

    std::string getReportInfo(const Fight& fight) const {
        const auto& text = Language->guild_war;
        const bool won = fight.win_camp == war->my_camp;
        const auto& enemy = war->my_camp == DyGuildWar::CAMP_BLUE ? fight.red_player_name : fight.blue_player_name;
        const bool ghost = fight.call_camp != DyGuildWar::CAMP_NONE;
        if (ghost && fight.call_camp == war->my_camp)
            return (won ? text.ghost_war_report_win : text.ghost_war_report_fail)(enemy);
        return (won ? text.war_report_win : text.war_report_fail)(ghost ? text.ghost_name : enemy);
    }

    std::string getSkillInfo(const DyGuildWar::Skill& skill) const {
        const auto& text = Language->guild_war;
        return text.skill_repot(skill.guild_id == war->enemy_guild_id ? war->enemy_guild_name : war->guild_name,
                                skill.player_name, skill.fort_id ? war->fort_names[skill.fort_id] : text.fort_world,
                                war->skill_names[skill.tech_id]);
    }

    static DyGuildWar::Ghost getGhostType(const Fight& fight) {
        if (fight.call_camp == DyGuildWar::CAMP_NONE) return DyGuildWar::noGhost;
        return fight.call_camp == fight.def_camp ? DyGuildWar::ghostRight : DyGuildWar::ghostLeft;
    }

    const DyChatModule::Lines& store() const override { return reports; }

    void bind(const LayoutMap& bubble, const ChatMessage&, std::size_t entry) override {
        onTap(bubble["Image_wenzi_di"], [this, fight = fights[entry]] {
            if (!fight) return;
            war->target_replay_id = fight->replay_id;
            war->ghost_type = getGhostType(*fight);
            war->target_right_name = fight->red_player_name;
            war->target_left_name = fight->blue_player_name;
            if (fight->def_camp != DyGuildWar::CAMP_RED) std::swap(war->target_right_name, war->target_left_name);
            QvEventCenter->DispichEvent(QvEvent::GuildBattleWeatchReplay);
        });
    }

    const std::shared_ptr<DyGuildWar> war;
    DyChatModule::Lines reports;
    std::vector<std::optional<Fight>> fights;  // for each report; nothing for a skill
};

}  // namespace

GuildBattleChatLayer::GuildBattleChatLayer(std::shared_ptr<DyGuildWar> war) {
    load("AssociationUIall/AssociationUIView_fight_chat");
    ScrollView& place = uimap.scroll("ScrollView");
    place.parent()->addChild(reports = make<GuildReportContent>(place, std::move(war)));
    place.parent()->addChild(chat = make<GuildChatContent>(place));
    place.removeFromParent();
    inputer.emplace(uimap["TextField_typeIn"]);

    const auto tabs = make<QvCheckBoxGroup>(
        QvCheckBoxGroup::Boxes{&uimap.get<CheckBox>("CheckBox_world"), &uimap.get<CheckBox>("CheckBox_association")});
    tabs->addSubChangeCallback([this](int tab) { updateUI(tab == chatTab); });
    addChild(tabs);
    updateUI(false);
    on(QvEvent::addTalkGuild, [this] { uimap["Image_dot"].setVisible(!chat->isVisible()); });

    onTap(*this, [this] { hideOut(); });
    onTap(uimap["Button_switch"], [this] { hideOut(); });
    onTap(uimap["Button_send"], [this] { sendChatMsg(); });
    uimap.root->setPosition(slidOut, 0);
    setVisible(false);
}

void GuildBattleChatLayer::showIn() {
    setTouchEnabled(true);
    setVisible(true);
    uimap.root->stopAllActions();
    uimap.root->run(moveTo(slideTime, {0, 0}));
}

void GuildBattleChatLayer::hideOut() {
    setTouchEnabled(false);
    uimap.root->stopAllActions();
    uimap.root->run(sequence(moveTo(slideTime, {slidOut, 0}), call([this] { setVisible(false); })));
}

void GuildBattleChatLayer::updateUI(bool chatting) {
    reports->setVisible(!chatting);
    chat->setVisible(chatting);
    for (const char* name : {"Image_typeIn", "TextField_typeIn", "Button_send"}) uimap[name].setVisible(chatting);
    if (chatting) uimap["Image_dot"].setVisible(false);
    inputer->setInputContent("");
}

void GuildBattleChatLayer::sendChatMsg() {
    wire::CSendToGuild request;
    inputer->takeLine(*request.mutable_chat_message());
    NetEngine->sendMessage(request, false);
}
