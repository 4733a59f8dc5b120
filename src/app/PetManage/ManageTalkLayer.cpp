#include "app/PetManage/ManageTalkLayer.h"

#include <algorithm>
#include <span>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/IconPath.h"
#include "app/QvWidget/CellList.h"
#include "app/events/StaffEvents.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

using Comment = ManageTalkLayer::Comment;

constexpr Size rowSize{390, 118};
constexpr double widestName = 220, lastWordHeight = 128;
constexpr Color bubbleTints[] = {{255, 255, 255}, {232, 250, 214}, {255, 224, 218}};  // by the mood

// The numbers of the icons, by `talk_type`, which counts from 1.
constexpr int staffIcons[] = {12, 2, 3, 10}, guestIcons[] = {1, 2, 3, 14, 4, 13};

std::string getTexturePath(std::span<const int> icons, int talk_type) {
    const int icon = talk_type >= 1 && talk_type <= std::ssize(icons) ? icons[talk_type - 1] : 1;
    return "UI/managementUI/state/talktip/GLPL_" + std::to_string(icon) + ".png";
}

// Returns the mood of a pet's comment. For each topic a pet has lines of praise and of complaint. For its loyalty it
// has three grades instead, the lowest first.
Comment::Mood moodOf(int pet_id, const PetTalkEntry& said) {
    constexpr int loyalty = 4;
    const auto complaints = ConfigData->st_pet_dialogue.find(pet_id, said.talk_type, said.talk_type == loyalty ? 1 : 2);
    const bool complains =
        std::ranges::any_of(complaints, [&](const auto& line) { return line.comment == said.comment; });
    return complains ? Comment::upset : Comment::glad;
}

// Returns the mood of a guest's comment, which says that a wish was met or missed. Comments on the taste are neutral.
Comment::Mood moodOf(const CustomerTalk& guest, const CustomerTalkEntry& said) {
    if (said.talk_type >= customers::COMMENT_TASTE) return Comment::plain;
    const int missed = said.talk_type == customers::COMMENT_PRICE ? 1 : 2;
    const auto complaints = ConfigData->st_customer_comment.find(guest.pet_id, said.talk_type, missed);
    const bool complains =
        std::ranges::any_of(complaints, [&](const auto& line) { return line.comment == said.comment; });
    return complains ? Comment::upset : Comment::glad;
}

std::vector<Comment> commentsOfEmployee(int pet_id, int own_id) {
    const StaffSlot* slot = PetManagerData->findSlot(pet_id, own_id);
    const PetRow* pet = ConfigData->st_pet.find(pet_id);
    std::vector<Comment> comments;
    if (!slot || !pet) return comments;
    for (const PetTalkEntry& said : slot->talkData)
        comments.push_back(
            {getTexturePath(staffIcons, said.talk_type), pet->pet_name, said.time, said.comment, moodOf(pet_id, said)});
    return comments;
}

std::vector<Comment> commentsOnRecipe(int menu_id) {
    std::vector<Comment> comments;
    if (const auto all = GuestData->MenuTalkData.find(menu_id); all != GuestData->MenuTalkData.end())
        for (const CustomerTalkEntry& said : all->second)
            comments.push_back({IconPath->getSmallMenuIcon(menu_id), said.name, said.time, said.comment});
    return comments;
}

void showComment(const LayoutMap& row, const Comment& comment) {
    row.image("Image_1").load(comment.icon);
    row["Image_fengexian"].setTint(bubbleTints[comment.mood]);
    row["Image_mood"].setVisible(comment.mood != Comment::plain);
    row.image("Image_mood")
        .load(comment.mood == Comment::upset ? "UI/managementUI/talk_upset.png" : "UI/managementUI/talk_glad.png");
    row.text("Text_name").setText(comment.name);
    fitWidth(row.text("Text_name"), widestName);
    row.text("Text_time").setText(comment.time);
    row.text("Text_comment").setText(comment.text);
    fitText(row.text("Text_comment"));
}

}  // namespace

ManageTalkLayer::ManageTalkLayer(const OwnPet& employee) {
    follow([pet_id = employee.pet_id, own_id = employee.own_id] { return commentsOfEmployee(pet_id, own_id); });
    uimap["Node_2"].setVisible(false);
}

ManageTalkLayer::ManageTalkLayer(const MainMenu& dish) {
    follow([menu_id = dish.menu_id] { return commentsOnRecipe(menu_id); });
    uimap["Node_2"].setVisible(false);
}

ManageTalkLayer::ManageTalkLayer(const CustomerTalk& guest) {
    follow([this, id = guest.id] { return commentsOfGuest(id); });
    uimap["Node_1"].setVisible(false);
    uimap.root->setPosition(uimap.root->position() + Vec2{0, lastWordHeight / 2});
    const auto figure = IconPath->loadCsrModle(guest.pet_id);
    figure->setScale(-1, 1);
    IconPath->checkAction(*figure, "stand01", figure->animationName());
    uimap["Image_customer"].addChild(figure);
}

void ManageTalkLayer::follow(std::function<std::vector<Comment>()> read) {
    loadCentered("ManagementUI/Node_food_comment");
    closesOn("Button_guanbi", backKey, atOnce);
    const auto refresh = [this, read = std::move(read)] {
        const auto comments = read();
        uimap["Text_empty"].setVisible(comments.empty());
        fillList(uimap["ScrollView_1"], "ManagementUI/Node_Talk_cell", comments, showComment, {.cell = rowSize})
            .jumpToEnd();
    };
    on(QvEvent::UpdataTalkScrollView, refresh);
    refresh();
}

// The comment that a guest makes after paying is about the whole visit. It is shown separately, with his stars.
std::vector<Comment> ManageTalkLayer::commentsOfGuest(int id) {
    const CustomerTalk* guest = GuestData->findTalk(id);
    std::vector<Comment> comments;
    if (!guest) return comments;
    for (const CustomerTalkEntry& said : guest->talkData)
        comments.push_back({getTexturePath(guestIcons, said.talk_type), guest->NameStr, said.time, said.comment,
                            moodOf(*guest, said)});
    if (guest->SmellData.add_player_exp && !comments.empty()) {
        uimap.text("Text_customer_comment").setText(comments.back().text);
        fitText(uimap.text("Text_customer_comment"));
        comments.pop_back();
        const int stars = (guest->SmellData.score() + 1) / 2;
        uimap["Image_stars"].setVisible(true);
        uimap.image("Image_stars").load("UI/managementUI/talk_stars_" + std::to_string(stars) + ".png");
    }
    return comments;
}
