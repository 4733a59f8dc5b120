#include "app/Menu/CuisineTabs.h"

#include <algorithm>
#include <string>

#include "app/DataCenter/MenuData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr const char* layoutTabs[] = {"Image_all", "Image_chuancai", "Image_xiaochao", "Image_zhongtian",
                                      "Image_xitian"};
constexpr double tabStep = 125.43;

std::string caption(int cuisine, bool chosen) {
    return IconPath->ifThere("UI/kearaUI/word/menu_word" + std::to_string(2 * cuisine - !chosen) + ".png");
}

}  // namespace

std::vector<ImageCheckBoxModule::Entry> CuisineTabs::of(Node& bottom) {
    std::vector<ImageCheckBoxModule::Entry> tabs;
    for (const std::string name : layoutTabs)
        tabs.push_back(ImageCheckBox->initOneNode(bottom, name + "1", name + "2"));
    if (!edition().hasAllCuisines) return tabs;

    Vec2 place = tabs.back().normal->position();
    for (int cuisine = static_cast<int>(tabs.size()) + 1; !MenuData->getMenuDataForType(cuisine).empty(); ++cuisine) {
        const LayoutMap closed = QVutil->createCellNode("KearaUI/Node_menulist1_KE");
        const LayoutMap open = QVutil->createCellNode("KearaUI/Node_menulist2_KE");
        closed.image("Image_zi").load(caption(cuisine, false));
        open.image("Image_zi").load(caption(cuisine, true));
        place += {tabStep, 0};
        closed.root->setPosition(place);
        open.root->setPosition(place);
        bottom.addChild(closed.root, -1);  // behind the board
        bottom.addChild(open.root);
        tabs.push_back({&closed.image("Image_xitian1"), &open.image("Image_xitian2"), {}, {}, nullptr});
    }
    return tabs;
}

void fitBook(engine::Node& book, double screenWidth) {
    constexpr double air = 48;
    book.setScale(std::min(1.0, (screenWidth - air) / book.child("Image_bg")->size().width));
}
