#include "ClientTest.h"
#include "SpareSamples.h"
#include "app/Bag/BagBoxGetLayer.h"
#include "app/Bag/BagSaleLayer.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/QVutil.h"
#include "app/Spare/ChipData.h"
#include "app/Spare/ChooseLayer.h"
#include "app/Spare/FirstPayUIlayer.h"
#include "app/Spare/GuildBattleChatLayer.h"
#include "app/Spare/LotteryCards.h"
#include "app/Spare/PetLayer.h"
#include "app/Spare/TipUIHelper.h"
#include "app/events/ChatEvents.h"
#include "app/events/ItemEvents.h"
#include "app/events/PetEvents.h"
#include "engine/ui/Text.h"
#include "error_message.pb.h"
#include "pet.pb.h"
#include "shop.pb.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Spare : public ClientTest {
protected:
    Spare() {
        useGameFiles();
        useSampleLayouts();
        ConfigData->init();
        loop.enterScene(make<Node>());
        logIn();
    }

    DyCall call = sampleLottery();
};

TEST_F(Spare, LayoutsHoldTheirWidgetsWhereABuilderLooks) {
    const struct {
        const char *layout, *widget, *parent;
    } cases[] = {
        {"JapanUI/Node_setting_JP", "Text_1", "Image_leveltipoff"},
        {"GeneralUIall/AlertNode", "Text_NO", "Node_yesno"},
        {"GeneralUIall/GenaralUIView_dial", "FileNode_reward_01", "Image_dial"},
        {"GeneralUIall/GenaralUIView_dial", "Text_rank_N", "Button_rank"},
        {"GeneralUIall/GenaralUIView_dial", "Text_info_N", "FileNode_rankList_001"},
        {"GeneralUIall/GeneralUIView_bg_night", "Sprite_light_197", "Node_houseLight"},
        {"GeneralUIall/GeneralUIView_bg_night", "ArmatureNode_carLight_10", "Node_carLight"},
        {"GeneralUIall/GeneralUIView_goldHand", "Text_use_N", "ProjectNode_info_001"},
        {"GeneralUIall/GeneralUIView_mail/GeneralUIView_mail", "Text_from_N", "ProjectNode_mail_001"},
        {"GeneralUIall/GeneralUIView_newHandBook/GeneralUIView_newHandBook", "Text_button_name_N",
         "FileNode_checkbox_01"},
        {"GeneralUIall/GeneralUIView_teacher/GeneralUIView_teacher", "Image_unAchieve", "FileNode_task_001"},
        {"GeneralUIall/GeneralUIView_teacher/GeneralUIView_teacher_chat", "Text_talk", "FileNode_chat_left"},
        {"GeneralUIall/GeneralUIView_treasureChest", "Image_quality", "ProjectNode_01"},
    };
    for (const auto& [layout, widget, parent] : cases)
        EXPECT_EQ(QVutil->createSceneNode(layout)[widget].parent()->name(), parent) << layout;
}

TEST_F(Spare, AttributesFragmentsAndFavourAreReckoned) {
    Attr attr, more;
    attr.set(2, 200), attr.sub(8, 3);
    more.set(102, 50), more.set(108, 50);
    attr.addAttr(more);
    EXPECT_EQ(attr.getStr(2), "300");
    EXPECT_EQ(attr.getStr(8), "-5%");
    EXPECT_EQ(Attr().getFinalAttr(), std::vector<std::int64_t>(30));

    const ChipData chips{{{7, 1, Chip_Type::equip, 10, "[VALUE1] 조각"}}, {{{Chip_Type::equip, 1}, "프라이팬"}}};
    EXPECT_EQ(chips.getChipDesc(7), "프라이팬 조각");
    EXPECT_FALSE(chips.hasTarget(1, Chip_Type::hero));
    for (const int held : {9, 10})
        EXPECT_EQ(chips.canCompound(1, Chip_Type::equip, {{{{7, Item_Type::CHIP}, held}}}), held == 10);

    for (const auto& [exp, level] : {std::pair{9, 0}, {10, 1}, {9999, 99}, {10000, 100}})
        EXPECT_EQ(PetData->getFavourLevelForExp(exp), level);
}

TEST_F(Spare, ABoxGivesTheRewardThatWasPicked) {
    const Reward note{RW_PROP, ITEM_PET_NOTE, 5};
    call.bag.box_id = 77;
    watch(QvEvent::useItem);
    ScreenLayer::open<BagBoxGetLayer>(call.bag, std::vector<BagBoxGetLayer::Choice>{{3, {RW_PROP, 1, 9}}, {8, note}});
    pass(0.5);
    tap(*findAll("Image_itemIcon").at(1));
    tap("Button_use");
    ASSERT_EQ(sent<wire::CGetCrystalBoxReward>().size(), 1u);
    EXPECT_EQ(sent<wire::CGetCrystalBoxReward>()[0].ShortDebugString(), "box_id: 77 number_id: 8");
    pass(0.1);
    EXPECT_THAT(rewards, ElementsAre(note));
    EXPECT_EQ(call.bag.box_id, 0);
    EXPECT_EQ(events.size(), 1u);
    waitUntilGone("Button_use");

    ScreenLayer::open<BagBoxGetLayer>(call.bag);
    tap("Button_use");
    EXPECT_EQ(toasts.size(), 1u);
    EXPECT_EQ(sent<wire::CGetCrystalBoxReward>().size(), 1u);
}

TEST_F(Spare, ASaleCountsWhileHeldAndOutlastsARefusal) {
    wire::SaleBagItem item;
    item.set_item_id(ITEM_PET_NOTE), item.set_item_type("ITEM_PROP"), item.set_number(5);
    ScreenLayer::open<BagSaleLayer>(item);
    hold("Button_plus", 0.8);
    EXPECT_EQ(text("Text_saleNumber_N"), "3");
    hold("Button_plus", 4);
    tap("Button_minus");
    const auto refusal = std::make_shared<wire::SSaleItem>();
    refusal->set_ret(wire::NOT_OPEN);
    server.answers["CSaleItem"] = refusal;
    tap("Button_sale");
    EXPECT_EQ(sent<wire::CSaleItem>().at(0).item().number(), 4);
    pass(1);
    EXPECT_EQ(text("Text_saleNumber_N"), "4");
    server.answers.erase("CSaleItem");
    tap("Button_sale");
    waitUntilGone("Button_sale", 1);
}

TEST_F(Spare, LotteryCardsDrawOnlyWhatIsCovered) {
    std::vector<int> bought;
    CallScene scene{call, [](const CallScene::Draw&) {}, [&](int item) { bought.push_back(item); }};
    const LayoutMap cards = QVutil->createSceneNode("CallUIall/CallUIView_cards");
    cards.root->setPosition(600, 400);
    loop.scene()->addChild(cards.root);
    ServerTime->setTime(ServerTime->getTime() + (7 - ServerTime->dayOfToday()) * 24 * 60 * 60);  // a Sunday
    MagicNode magic;
    MaterialNode material;
    call.canFreeMagicCall = true;
    magic.initUi(cards["Node_magic"], scene);
    material.initUi(cards["Node_material"], scene);

    EXPECT_EQ(text("Text_time"), "00:00:00");
    tap("Button_callOne");
    call.canFreeMagicCall = false;
    QvEventCenter->DispichEvent(QvEvent::FreeLotteryChange);
    EXPECT_NE(text("Text_time"), "00:00:00");
    tap("Button_callOne");

    tap("Button_call");
    tap("Image_material_icon01");
    tap("Image_material_icon04");
    EXPECT_THAT(bought, ElementsAre(call.propid[3]));
    call.bag.items[{call.propid[3], Item_Type::ITEM}] = 7;
    tap("Button_call");
    call.isclick = false;
    tap("Button_call");
    call.isclick = true;
    tap("Button_callTen");
    EXPECT_TRUE(shows("Text_tip_N"));

    std::vector<std::string> types;
    for (const auto& request : sent<wire::CLottery>()) types.push_back(request.lottery_type());
    EXPECT_THAT(types, ElementsAre("DIAMOND_FREE", "DIAMOND_ONCE", "MATERIAL_7"));
}

TEST_F(Spare, TheChosenHeroIsKeptAndItsSkillsExplainThemselves) {
    ScreenLayer::open<ChooseLayer>(call, call.limit_active_data[0]);
    pass(0.5);
    tap(*findAll("ScrollView_list/Image_headIcon").at(4));
    EXPECT_EQ(text("Text_servantName_N"), "호두");
    EXPECT_FALSE(shows("Image_skill_03"));
    hold("Image_skill_01", 0.5, [&] { EXPECT_TRUE(showsText(call.st_hero[5].skills[0]->desc1)); });
    EXPECT_FALSE(shows("tip_skill"));
    tap("Button_confirm");
    EXPECT_EQ(call.chooseData.value().hero_id, 5);
}

TEST_F(Spare, TheFirstPurchasePopupShowsItsBonusOnlyWhenItIsClaimed) {
    ScreenLayer::open<FirstPayUIlayer>();
    EXPECT_TRUE(shows("Node_payGet") && !shows("Node_getReward"));
    wire::SPaySuccess purchase;
    purchase.mutable_pay_data()->set_times(1);
    receive(purchase);
    tap("Button_getReward");
    EXPECT_EQ(sent<wire::CFetchFirstPayReward>().size(), 1u);
    waitUntilGone("Button_X");
    EXPECT_EQ(rewards.size(), 5u);

    ScreenLayer::open<FirstPayUIlayer>();
    EXPECT_FALSE(shows("Node_payGet") || shows("Node_getReward"));
    EXPECT_EQ(rewards.size(), 5u);
}

TEST_F(Spare, OneExpressionEndsBeforeTheNextBegins) {
    const auto screen = ScreenLayer::open<PetLayer>();
    const auto& portrait = dynamic_cast<Skeleton&>(*screen->children().back());
    tap("Button_happy");
    EXPECT_EQ(portrait.currentAnimation(), "happy_start");
    tap("Button_angry");
    EXPECT_EQ(portrait.currentAnimation(), "happy_end");
    EXPECT_TRUE(playUntil([&] { return portrait.currentAnimation() == "angry"; }));
}

TEST_F(Spare, WarReportsStandInOrderAndAFightLeadsToItsReplay) {
    const auto war = sampleWar();
    ScreenLayer::open<GuildBattleChatLayer>(war)->showIn();
    pass(1);
    EXPECT_THAT(texts("Label_content"),
                ElementsAre("두부 에게 이겼어요.", "야옹파의 호두: 남문에 꾹꾹이", "허수아비에게 졌어요."));
    tap(*findAll("Image_wenzi_di")[1]);
    EXPECT_EQ(war->target_replay_id, 0) << "a skill has no replay";
    tap(*findAll("Image_wenzi_di")[2]);
    EXPECT_EQ(std::tuple(war->target_replay_id, war->ghost_type, war->target_right_name),
              std::tuple(8, DyGuildWar::ghostRight, "나비"));

    QvEventCenter->DispichEvent(QvEvent::addTalkGuild);
    EXPECT_TRUE(shows("Image_dot") && !shows("Button_send"));
    tap("CheckBox_association");
    EXPECT_TRUE(!shows("Image_dot") && shows("Button_send"));
}

}  // namespace
