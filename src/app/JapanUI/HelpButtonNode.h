#pragma once

#include "app/LayoutMap.h"
#include "engine/scene/Node.h"

// The help button of a screen in the Japan edition. Until its one reward has been taken it shows a blue diamond. In the
// other editions it goes as soon as it has come.
class HelpButtonNode : public engine::Node {
public:
    // Takes the place of the screen's own help button, when one is given.
    explicit HelpButtonNode(int helpType, engine::Node* layerHelpBtn = nullptr);

    void changeShow(bool isClick);

private:
    LayoutMap uimap;
};

// Puts a help button over everything else in `parent`.
engine::Weak<engine::Node> addHelpButton(engine::Node& parent, int helpType, engine::Vec2 place);
