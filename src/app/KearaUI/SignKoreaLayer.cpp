#include "app/KearaUI/SignKoreaLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPersent.h"
#include "app/QVutil.h"
#include "app/public/Replies.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ShopTexts.h"
#include "engine/Strings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"
#include "rules/formulas/SignIn.h"
#include "sign.pb.h"

using namespace engine;

namespace {

constexpr Vec2 gridTop{81, 462};  // the upper edge, at the middle of the first column
constexpr Size cellSize{123, 88};
constexpr double gridHeight = 442, widestNumber = 100, signedOpacity = 110;
constexpr Color weekendColor{150, 40, 40}, workdayColor{90, 55, 34};
constexpr int sunday = 0, saturday = 6;

bool isRare(const SignRow& row) {
    constexpr int golden = 5;
    const PropRow* prop = row.reward_type == RW_PROP ? ConfigData->st_prop.find(row.reward_id) : nullptr;
    return prop && prop->quality >= golden;
}

bool isFull() { return DyPersent->signKoreaData.signDayCount() >= signin::fullRewardDays; }

}  // namespace

SignKoreaLayer::SignKoreaLayer() : uimap(QVutil->createSceneNode("KearaUI/Node_sign_KE")) {
    addChild(uimap.root);
    onTap(uimap["Button_sign"], [this] { sign(); });
    onTap(uimap["Image_fullreward"], [this] { claimFullReward(); });
    listenTo(*this, QvEvent::UpdateDayData, [this](int page) {
        if (page == DyPersent->QDKE) everyDayUpdate();
    });
    onSuccess<wire::SGetSignReward2>(*this, [this](const auto& reply) { showSignReward(reply.sign_day()); });
    onSuccess<wire::SGetFullSign2>(*this, [this](const auto& reply) { showFullReward(reply.sign_day()); });
    everyDayUpdate();
}

// ---- the calendar ----

void SignKoreaLayer::everyDayUpdate() {
    const Date date = ServerTime->getDate();
    sign_id = DyPersent->signKoreaData.sign_id;
    today = ServerTime->daysOnYear();
    firstOfMonth = today - date.day + 1;
    length = ServerTime->dayAmountOfTimes();
    firstWeekday = ServerTime->dayOfTimes(utcTime({date.year, date.month, 1}), true);
    uimap.text("Text_month").setText(formatText("%04d.%02d", date.year, date.month));
    show();
}

void SignKoreaLayer::show() {
    if (sign_id != DyPersent->signKoreaData.sign_id) return;
    uimap.text("Text_days_M").setText(formatText("%d/%d", DyPersent->signKoreaData.signDayCount(), length));
    auto& bar = uimap.get<LoadingBar>("LoadingBar_days");
    bar.setPercent(barPercent(DyPersent->signKoreaData.signDayCount(), length));
    Node& gift = uimap["Node_gift"];
    gift.setPosition(bar.position().x + bar.size().width * signin::fullRewardDays / length, gift.position().y);
    uimap.widget("Button_sign").setBright(!DyPersent->isSignKorea(today));
    initSignContent();
    initFullReward();
}

// Fills the calendar. Its first column is Sunday. If the month begins on a Sunday, the first row stays empty.
void SignKoreaLayer::initSignContent() {
    Node& days = uimap["Node_days"];
    days.removeAllChildren();
    const int lines = (firstWeekday + length - 1) / signin::week + 1;
    const double pitch = gridHeight / lines;
    for (int date = 1; date <= length; ++date) {
        const SignRow* row = ConfigData->st_sign.find(sign_id, firstOfMonth + date - 1);
        if (!row) continue;
        const int place = firstWeekday + date - 1, weekday = place % signin::week, line = place / signin::week;
        const LayoutMap cell = QVutil->createCellNode("KearaUI/Node_signItem_KE");
        cell.root->setName("Node_day" + std::to_string(date));
        cell.root->setPosition(gridTop + Vec2{cellSize.width * weekday, -pitch * (line + 0.5)});
        cell.root->setScale(std::min(1.0, pitch / cellSize.height));
        setSignCell(cell, date, *row, weekday);
        days.addChild(cell.root);
    }
}

void SignKoreaLayer::setSignCell(const LayoutMap& cell, int date, const SignRow& row, int weekday) const {
    const bool weekend = weekday == saturday || weekday == sunday;
    cell["Image_di"].setVisible(weekend);
    cell["Image_rare"].setVisible(isRare(row));
    cell.text("Text_daytime").setColor(weekend ? weekendColor : workdayColor);
    cell.text("Text_daytime").setText(std::to_string(date));
    const bool isSigned = DyPersent->isSignKorea(row.day);
    cell["Image_yiqiandao"].setVisible(isSigned);
    cell["Image_stamp"].setVisible(isSigned);
    cell.text("Text_num_M").setText("x" + std::to_string(row.number));
    fitWidth(cell.text("Text_num_M"), widestNumber);
    Image& icon = cell.image("Image_itemIcon");
    if (isSigned) {
        icon.setOpacity(signedOpacity);
        cell["Text_num_M"].setOpacity(signedOpacity);
    }
    icon.load(RewardTip->getRewardConfigData(row.reward_type, row.reward_id).iconImg);
    TipNodeHelper->registItemTip(icon, {.tipType = row.reward_type, .item_id = row.reward_id, .nums = row.number});
}

void SignKoreaLayer::initFullReward() {
    const bool taken = isFull() && DyPersent->signKoreaData.full_reward;
    uimap["Image_fullreward"].setVisible(!taken);
    uimap["Image_fullreward1"].setVisible(taken);
    uimap["ArmatureNode_1"].setVisible(isFull() && !taken);
}

// ---- requests and their rewards ----

void SignKoreaLayer::sign() const {
    if (DyPersent->isSignKorea(today)) return MoveMessage->show(Language->persentui.already_sign);
    NetEngine->sendMessage(wire::CGetSignReward2());
}

void SignKoreaLayer::claimFullReward() const {
    if (!isFull()) return MoveMessage->show(Language->persentui.sign_not_full_days(signin::fullRewardDays));
    const SignRow* row = ConfigData->st_sign.find(sign_id, today);
    if (!signin::canClaimFullAttendance(DyPersent->signKoreaData.signDayCount(), row)) return;
    wire::CGetFullSign2 request;
    request.set_sign_day(today);
    NetEngine->sendMessage(request);
}

void SignKoreaLayer::showSignReward(int day) {
    if (const SignRow* row = ConfigData->st_sign.find(sign_id, day))
        RewardTip->addToShow(row->reward_type, row->reward_id, row->number, this);
    show();
}

void SignKoreaLayer::showFullReward(int day) {
    if (const SignRow* row = ConfigData->st_sign.find(sign_id, day))
        RewardTip->addToShow(rewardsOf(ConfigData->st_reward.find(row->full_reward)), this);
    show();
}
