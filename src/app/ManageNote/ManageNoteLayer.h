#pragma once

#include <vector>

#include "app/ScreenLayer.h"

struct NoteRow;
struct OwnPet;

// The notebooks of the player's pets. Each page is a talent, learned once for gold and an item.
class ManageNoteLayer : public ScreenLayer {
public:
    ManageNoteLayer();

private:
    void initDownScrollView();
    void SetDownCell(const LayoutMap& tab, const OwnPet& pet);
    void ChooseInitLeftPetCell(const OwnPet& pet);
    void showNotes();
    void showNote(const LayoutMap& row, const NoteRow& note);
    void initNoteView();
    void clearNoteView();
    void learn() const;

    const OwnPet* choose_NoteData = nullptr;
    const NoteRow* choose_NoteCellData = nullptr;
};
