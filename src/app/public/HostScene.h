#pragma once

#include "engine/scene/Node.h"

// What the main scene opens for those who only know that it runs.
class HostScene {
public:
    explicit HostScene(engine::Node& view) { view.fields.set(field, this); }
    HostScene(const HostScene&) = delete;
    HostScene& operator=(const HostScene&) = delete;
    virtual ~HostScene() = default;

    // Nothing for a view that is no main scene.
    static HostScene* of(const engine::Node* view) {
        return view ? view->fields.get<HostScene*>(field, nullptr) : nullptr;
    }

    virtual void TouchOpenAdorn() = 0;     // arranging the decorations
    virtual void TouchOpenChapter() = 0;   // the choice of a place
    virtual void TouchOpenDecorate() = 0;  // the furniture shop
    virtual void TouchOpenMenu() = 0;
    virtual void TouchOpenPetScene() = 0;
    virtual void OpenPetManage(int tab) = 0;
    // The list of friends has gone: the visit's controls stand free again.
    virtual void setUpBtnFriend(bool /*show*/) {}

private:
    static constexpr const char* field = "HostScene";
};
