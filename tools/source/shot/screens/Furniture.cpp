#include "../Screens.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/Log.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

// What stands on the floor, in all its directions, with people and dishes in their places.
namespace {

constexpr int cook = 6001;

void fill(const LayoutMap& uimap, const std::string& name, const std::string& picture) {
    auto& image = uimap.image(name);
    image.setVisible(!picture.empty());
    if (picture.empty()) return;
    image.setOwnSize(true);
    image.load(picture);
}

void hang(const LayoutMap& uimap, const std::string& place, Ref<Armature> figure, const char* pose, bool mirrored) {
    figure->play(pose);
    figure->setScale(mirrored ? -1 : 1, 1);
    uimap[place].addChild(figure);
}

void serve(const LayoutMap& uimap, int number) {
    auto plate = make<Image>(IconPath->getSmallMenuIcon(ConfigData->st_menu.begin()[number].menu_id));
    plate->setScale(0.5);
    uimap["pos_menu" + std::to_string(number)].addChild(plate);
}

void furnish(const LayoutMap& uimap, const FurnitureRow& row, int level, int direction) {
    const int id = row.furniture_id, seats = row.table_num;
    switch (row.furniture_type) {
        case FURNITURE_TABLE: {
            const auto art = CTPropPath->TableProp(id, level);
            uimap.image("Image_table").load(art[0]);
            for (int seat = 1; seat <= seats; ++seat) {
                const bool behind = seats > 1 ? seat <= seats / 2 : direction < 3;
                const std::string chair = formatted("Image_chair{}_", seat);
                fill(uimap, chair + "1", art[behind ? 3 : 1]);
                fill(uimap, chair + "2", !behind ? art[2] : art.size() > 4 ? art[4] : "");
                hang(uimap, formatted("pos_node{}", seat), IconPath->loadCsrModle(5001 + seat % 6),
                     behind ? "sithappy01" : "sithappy02", behind);
                serve(uimap, seat);
            }
            break;
        }
        case FURNITURE_CHECKOUT:
            fill(uimap, "Image_table", CTPropPath->CashProp(direction, id, level));
            uimap["Image_table"].setScale(1, 1);
            hang(uimap, "cash_pos", IconPath->loadPetModle(cook), direction < 3 ? "stand01" : "stand02", direction < 3);
            break;
        case FURNITURE_STOVE: {
            const auto art = CTPropPath->CookProp(id, level);
            fill(uimap, "Image_table", art[0]);
            fill(uimap, "Image_chair1", art[1]);
            hang(uimap, "pos_node", IconPath->loadPetModle(cook), "cook", seats == 2);
            for (int plate = 1; plate <= decorations::stovePlaces(seats); ++plate) serve(uimap, plate);
            break;
        }
        default: {
            const std::string art = CTPropPath->SevenProp(direction, id, level);
            const bool isFence = id == 1010709;
            for (const auto* piece : {"Image_1", "Image_2", "Image_3"}) {
                if (!uimap.find(piece)) continue;
                fill(uimap, piece, isFence && piece != std::string("Image_3") ? art : "");
                uimap[piece].setScale(direction == 2 || direction == 3 ? -1 : 1, 1);
            }
            fill(uimap, "Image_table", isFence ? "" : art);
            uimap["Image_table"].setScale(decorations::ornamentPicture(row, direction).mirrored ? -1 : 1, 1);
        }
    }
}

void show(int type, int theme, int level) {
    const Size screen = Loop::current()->screenSize();
    double x = 20, y = screen.height - 20, lowest = y;
    for (const auto& row : ConfigData->st_res_furniture) {
        if (row.furniture_type != type || (theme && row.theme_type != theme)) continue;
        int direction = 0;
        for (const auto& facing : CTPropPath->CreateProp(row.furniture_id)) {
            const auto uimap = QVutil->createSceneNode(facing.layout);
            for (const auto* layer : {"prop_layer", "judge_layer"}) uimap[layer].setScale(facing.OverTurn, 1);
            uimap["prop_layer"].setPosition(uimap["prop_layer"].position().x, 0);
            uimap["judge_layer"].setZ(-1);  // under the pictures, as the floor
            for (const auto& cell : uimap["judge_layer"].children()) {
                for (const auto& number : cell->children()) number->setVisible(false);
            }
            furnish(uimap, row, level, ++direction);
            const double width = 40 * (facing.size.m + facing.size.n) + 50;
            const double height = width / 2 + 110;
            if (x + width > screen.width) x = 20, y = lowest;
            uimap.root->setPosition(x + 40 * facing.size.n + 20, y - 100);
            x += width;
            lowest = std::min(lowest, y - height);
            Loop::current()->scene()->addChild(uimap.root);
        }
    }
}

const Screens furniture{
    {"Furniture/tables", [] { show(FURNITURE_TABLE, 1, 1); }},
    {"Furniture/tables2", [] { show(FURNITURE_TABLE, 2, 15); }},
    {"Furniture/checkouts", [] { show(FURNITURE_CHECKOUT, 0, 1); }},
    {"Furniture/checkouts2", [] { show(FURNITURE_CHECKOUT, 0, 15); }},
    {"Furniture/stoves", [] { show(FURNITURE_STOVE, 0, 1); }},
    {"Furniture/ornaments", [] { show(FURNITURE_FLOOR_ORNAMENT, 1, 1); }},
    {"Furniture/ornaments2", [] { show(FURNITURE_FLOOR_ORNAMENT, 2, 1); }},
};

}  // namespace
