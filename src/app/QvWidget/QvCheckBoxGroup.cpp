#include "app/QvWidget/QvCheckBoxGroup.h"

using namespace engine;

QvCheckBoxGroup::QvCheckBoxGroup(const Boxes& boxes, bool checkHit) {
    for (CheckBox* box : boxes) {
        const int position = static_cast<int>(subs.size()) + 1;
        subs.emplace_back(box);
        box->setOwnSize(true);
        box->setEnabled(true);
        box->onSelect([group = Weak<QvCheckBoxGroup>(this), position](bool selected) {
            if (group) group->onSubChanged(position, selected);
        });
        if (checkHit) moveCheckHit(*box, position);
    }
    show(1);
}

void QvCheckBoxGroup::show(int position) {
    int i = 0;
    for (const auto& box : subs) {
        if (++i, box) box->setSelected(i == position);
    }
}

void QvCheckBoxGroup::report() {
    const auto callback = sub_change_callback;
    if (callback) callback(select_index);
}

void QvCheckBoxGroup::onSubChanged(int position, bool selected) {
    show(position);  // a chosen box that was tapped stays chosen
    if (!selected) {
        if (unSelectEvets.contains(position)) report();
        return;
    }
    select_index = position;
    if (!fonts.empty()) setSelectFonts(position);
    report();
}

void QvCheckBoxGroup::setSelect(int position) {
    show(position);
    if (position < 1 || position > static_cast<int>(subs.size())) return;
    select_index = position;
    if (!fonts.empty()) setSelectFonts(position);
    report();
}

void QvCheckBoxGroup::initFonts(std::vector<Caption> captions) {
    fonts = std::move(captions);
    for (const Caption& caption : fonts) {
        if (caption.normal) caption.normal->setOwnSize(true);
        if (caption.select) caption.select->setOwnSize(true);
    }
}

void QvCheckBoxGroup::setSelectFonts(int position) {
    int i = 0;
    for (const Caption& caption : fonts) {
        const bool chosen = ++i == position;
        if (caption.normal) caption.normal->setVisible(!chosen);
        if (caption.select) caption.select->setVisible(chosen);
    }
}

void QvCheckBoxGroup::moveCheckHit(CheckBox& box, int position) {
    box.onTouch([group = Weak<QvCheckBoxGroup>(this), &box, position](const TouchEvent& event) {
        if (group && event.name == TouchEvent::ended && !box.isSelected()) group->setSelect(position);
    });
}
