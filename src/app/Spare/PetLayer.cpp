#include "app/Spare/PetLayer.h"

#include "app/IconPath.h"

PetLayer::PetLayer(int pet_id) : portrait(IconPath->PetIconBig(pet_id)) {
    load("PetUI/PetScene");
    portrait->setPosition(uimap["FileNode_1"].position().x, 0);
    uimap["FileNode_1"].removeFromParent();
    addChild(portrait);
    portrait->mix("happy", "angry", 0.2);
    portrait->mix("angry", "happy", 0.2);
    portrait->set(expression, true);
    for (const std::string next : {"normal", "happy", "angry"})
        onTap(uimap["Button_" + next], [this, next] { express(next); });
    closesOn("Text_close", atOnce);
}

void PetLayer::express(const std::string& next) {
    if (next != expression) portrait->clear();
    if (expression != "normal" && next != "normal") portrait->queue(expression + "_end");
    portrait->queue(next + "_start");
    portrait->queue(next, true);
    expression = next;
}
