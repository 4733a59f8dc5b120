#include "app/ManageNote/ManageNoteLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/events/PetEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/money/Price.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/text/TextFit.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"

using namespace engine;

namespace {

const Offer offer(Ways::petNotes, opens<ManageNoteLayer>);

constexpr Size tabSize{172, 142}, rowSize{326, 66};
constexpr double widestCaption = 132, widestEffect = 590, widestName = 168, outline = 2;
constexpr Color white{255, 255, 255}, red{208, 39, 0}, brown{126, 43, 2}, grey{127, 127, 127}, green{47, 125, 38};

std::span<const NoteRow> notesOf(const OwnPet& pet) { return ConfigData->st_note.find(pet.pet_id); }
bool isOpen(const OwnPet& pet) { return !notesOf(pet).empty() && pet.level >= notesOf(pet).front().pet_lv; }
bool knows(const OwnPet& pet, const NoteRow& note) { return std::ranges::count(pet.notes, note.config_id) > 0; }

Price goldFor(const NoteRow& note) { return {PROP_GOLD_ID, note.gold_num}; }
Price itemsFor(const NoteRow& note) { return {note.prop_id, note.prop_num}; }

}  // namespace

ManageNoteLayer::ManageNoteLayer() {
    load("NoteUI/NoteUI");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    closesOn("Button_guanbi", backKey, atOnce);
    onTapOnce(uimap["Button_learn"], [this] { learn(); });
    on(QvEvent::updateNote, [this] {
        MoveMessage->show(Language->petnote.StudySucceed);
        if (choose_NoteData) showNotes();
    });
    initDownScrollView();
}

// ---- the pets ----

void ManageNoteLayer::initDownScrollView() {
    std::vector<const OwnPet*> pets;
    for (const ListedPet& pet : PetData->getOwnData(PetDataModule::OWN_HAVE)) pets.push_back(pet.own);
    std::ranges::stable_sort(pets, std::greater{},
                             [](const OwnPet* pet) { return std::pair(isOpen(*pet), pet->level); });
    fillList(uimap["ScrollView_1"], "NoteUI/Node_petSkillItem", pets,
             [this](const LayoutMap& tab, const OwnPet* pet) { SetDownCell(tab, *pet); }, {.cell = tabSize});
    pets.empty() ? clearNoteView() : ChooseInitLeftPetCell(*pets.front());
}

void ManageNoteLayer::SetDownCell(const LayoutMap& tab, const OwnPet& pet) {
    const auto notes = notesOf(pet);
    tab.image("Image_head").load(IconPath->PetHeadIcon(pet.pet_id));
    tab.text("Text_name1_M").setText(Language->petnote.notename(ConfigData->st_pet.at(pet.pet_id).pet_name));
    fitWidth(tab.text("Text_name1_M"), widestCaption);
    tab.text("Text_favor_M").setText(notes.empty() ? "" : std::to_string(notes.front().pet_lv));
    tab["Node_zhezhao"].setVisible(!isOpen(pet));
    tab["Image_chosen"].setVisible(&pet == choose_NoteData);
    onTap(tab["Image_di"], [this, &pet] {
        if (&pet != choose_NoteData) ChooseInitLeftPetCell(pet);
    });
}

void ManageNoteLayer::ChooseInitLeftPetCell(const OwnPet& pet) {
    choose_NoteData = &pet;
    choose_NoteCellData = notesOf(pet).empty() ? nullptr : &notesOf(pet).front();
    uimap.image("Image_owner").load(IconPath->petLiHui(PetData->getPetSkin(pet.pet_id)));
    CellList::of(uimap["ScrollView_1"]).refresh();
    showNotes();
    CellList::of(uimap["ScrollView_2"]).jumpToStart();
}

// ---- the chosen pet's notes ----

void ManageNoteLayer::showNotes() {
    std::vector<const NoteRow*> notes;
    for (const NoteRow& note : notesOf(*choose_NoteData)) notes.push_back(&note);
    fillList(uimap["ScrollView_2"], "NoteUI/Node_skillItem", notes,
             [this](const LayoutMap& row, const NoteRow* note) { showNote(row, *note); }, {.cell = rowSize});
    choose_NoteCellData ? initNoteView() : clearNoteView();
}

void ManageNoteLayer::showNote(const LayoutMap& row, const NoteRow& note) {
    for (const char* name : {"Text_name1_M", "Text_name2_M"}) {
        row.text(name).setText(note.talent_name);
        fitWidth(row.text(name), widestName);
    }
    for (const char* level : {"Text_playerlvl1_M", "Text_playerlvl2_M"})
        row.text(level).setText(std::to_string(note.play_lv));
    row["chosen"].setVisible(&note == choose_NoteCellData);
    row["Image_get"].setVisible(knows(*choose_NoteData, note));
    onTap(row["layout_bg"], [this, &note] {
        choose_NoteCellData = &note;
        showNotes();
    });
}

void ManageNoteLayer::initNoteView() {
    const NoteRow& note = *choose_NoteCellData;
    const bool learned = knows(*choose_NoteData, note);
    const PropRow* item = ConfigData->st_prop.find(note.prop_id);
    Image& icon = uimap.image("Image_itemIcon");
    icon.setVisible(true);
    icon.load(IconPath->getPropIcon(note.prop_id));
    TipNodeHelper->registItemTip(icon, {.tipType = RW_PROP, .item_id = note.prop_id, .nums = note.prop_num});
    uimap.image("Image_quality").load(IconPath->getPropQuality(item ? item->quality : 1));

    Label &counts = uimap.text("Text_num1_M"), &gold = uimap.text("Text_num"), &effect = uimap.text("Text_valueNum_M");
    counts.setText(formatText("%d/%d", note.prop_num, PropData->getPropNums(note.prop_id)));
    counts.setOutline(itemsFor(note).isAffordable() ? brown : red, outline);
    gold.setText(QVutil->getNumString(note.gold_num));
    gold.setColor(goldFor(note).isAffordable() ? white : red);
    effect.setText(PetDataModule::SkillNoteDesc(note));
    effect.setColor(learned ? grey : green);
    fitWidth(effect, widestEffect);
    uimap.text("Text_desc_M").setText(note.note);
    uimap.widget("Button_learn").setTouchEnabled(true);
    uimap.widget("Button_learn").setBright(!learned);
}

void ManageNoteLayer::clearNoteView() {
    uimap["Image_itemIcon"].setVisible(false);
    uimap.image("Image_quality").load(IconPath->getPropQuality(1));
    for (const char* text : {"Text_num1_M", "Text_desc_M", "Text_valueNum_M"}) uimap.text(text).setText("");
    uimap.text("Text_num").setText("0");
    uimap.text("Text_num").setColor(white);
    uimap.widget("Button_learn").setTouchEnabled(false);
}

void ManageNoteLayer::learn() const {
    const NoteRow& note = *choose_NoteCellData;
    if (knows(*choose_NoteData, note)) return MoveMessage->show(Language->petnote.Studynoteed);
    if (!isOpen(*choose_NoteData)) return MoveMessage->show(Language->petnote.need_pet_level);
    if (RoleData->player_info.level < note.play_lv) return MoveMessage->show(Language->not_enough_playlevel);
    if (!goldFor(note).isAffordable()) return MoveMessage->show(Language->not_enough_gold);
    if (!itemsFor(note).isAffordable()) return MoveMessage->show(Language->petui.not_enought_prop);
    wire::CStudyPetNote request;
    request.set_pet_id(note.pet_id);
    request.set_note_id(note.config_id);
    NetEngine->sendMessage(request);
}
