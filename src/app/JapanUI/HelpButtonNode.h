#pragma once

#include "app/LayoutMap.h"
#include "engine/scene/Node.h"

// The help button of a screen in the Japan edition. It shows a blue diamond until the player has claimed its one-time
// reward. In the other editions it removes itself as soon as it is shown.
class HelpButtonNode : public engine::Node {
public:
    // Replaces `layerHelpBtn`, the screen's own help button, if there is one.
    explicit HelpButtonNode(int helpType, engine::Node* layerHelpBtn = nullptr);

    void changeShow(bool isClick);

private:
    LayoutMap uimap;
};

// Puts a help button over everything else in `parent`.
engine::Weak<engine::Node> addHelpButton(engine::Node& parent, int helpType, engine::Vec2 place);
