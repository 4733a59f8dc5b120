#include "app/Present/SignLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPersent.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/QvSound.h"
#include "app/public/Replies.h"
#include "app/public/ServerTime.h"
#include "app/public/boards/Showcase.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ShopTexts.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/SignIn.h"
#include "sign.pb.h"

using namespace engine;

namespace {

constexpr double widestCount = 170;

std::string dateOfWeekday(int weekday) {
    const Date date = ServerTime->findWeekDayTimes(weekday);
    return formatText("%04d.%02d.%02d", date.year, date.month, date.day);
}

void setSignCell(const LayoutMap& cell, const SignInRow& row) {
    const bool marked = signin::isMarked(row.day, DyPersent->signData.sign_day, DyPersent->signData.sign_get);
    cell["Image_zhezhao"].setVisible(marked);
    cell["Image_yiqiandao"].setVisible(marked);
    cell.image("Image_day").load(IconPath->signDayImg(row.day));
    showGoodsCell(*cell.root, {row.reward_type, row.reward_id, row.number});
    if (!isLent(row.reward_type)) cell.text("Text_num_M").setText(std::to_string(row.number));
    fitWidth(cell.text("Text_num_M"), widestCount);
}

void sign() {
    if (DyPersent->signData.sign_get) return MoveMessage->show(Language->persentui.already_sign);
    NetEngine->sendMessage(wire::CGetSiginReward());
}

}  // namespace

SignLayer::SignLayer() : uimap(QVutil->createSceneNode("PresentUI/Node_sign")) {
    addChild(uimap.root);
    showcase::placeBoard(uimap);
    showcase::showHost(uimap, edition().hosts.signIn);
    onTap(uimap["Button_sign"], sign);
    listenTo(*this, QvEvent::UpdateDayData, [this](int page) {
        if (page == DyPersent->QD) initSignContent();
    });
    onSuccess<wire::SGetSiginReward>(*this, [this](const auto& reply) { signedIn(reply.day()); });
    initSignContent();
}

void SignLayer::initSignContent() {
    QvSound->PlayJapanPetSound(pets::petOfSkin(edition().hosts.signIn), PetVoice::login);
    sign_id = DyPersent->signData.sign_id;
    uimap.text("Text_desc").setText(dateOfWeekday(1) + "-" + dateOfWeekday(signin::week));
    showDays();
}

void SignLayer::showDays() {
    for (int day = 1; day <= signin::week; ++day) {
        Node& cell = uimap["FileNode_day" + std::to_string(day)];
        const SignInRow* row = ConfigData->st_sign_in.find(sign_id, day);
        cell.setVisible(row != nullptr);
        if (row) setSignCell(QVutil->createMap(cell), *row);
    }
    uimap.widget("Button_sign").setBright(!DyPersent->signData.sign_get);
}

void SignLayer::signedIn(int daysBefore) {
    if (const SignInRow* row = ConfigData->st_sign_in.find(sign_id, signin::dayJustSigned(daysBefore)))
        RewardTip->addToShow(row->reward_type, row->reward_id, row->number, this);
    showDays();
}
