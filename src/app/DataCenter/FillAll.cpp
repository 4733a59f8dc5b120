#include "app/DataCenter/FillAll.h"

#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTTileData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/texts/FurnitureTexts.h"

void fillAll(const std::vector<FillCell>& free, int furniture_type, int prop_id, AdornNode* selected,
             const CTAdornDataModule::LimitText& limitText) {
    if (free.empty()) return void(QvEventCenter->DispichEvent(QvEvent::ShowMessage, Language->adorn.nothing_bare));
    for (const auto& [cell, direction] : free) {
        if (selected && selected->outMapState) {
            selected->MoveOnMapPos(cell, true);
            selected->hideJudgeLayer();
            continue;
        }
        auto copy = CTAdornData->takeCopy(furniture_type, prop_id, limitText);
        if (!copy) return;
        copy->m = cell.m;
        copy->n = cell.n;
        copy->direction = direction;
        const auto node = CTAdornCenter->build(*copy, furniture_type);
        if (!node) return;
        CTTileData->TileMapUI->addChild(node);
        CTAdornData->AddLocalData(*node);
    }
}
