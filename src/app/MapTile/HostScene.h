#pragma once

// What the main scene opens for those who only know that it runs: the current view, where it is one.
class HostScene {
public:
    virtual ~HostScene() = default;

    virtual void TouchOpenAdorn() = 0;     // arranging the decorations
    virtual void TouchOpenChapter() = 0;   // the choice of a place
    virtual void TouchOpenDecorate() = 0;  // the furniture shop
    virtual void TouchOpenMenu() = 0;
    virtual void TouchOpenPetScene() = 0;
    virtual void OpenPetManage(int tab) = 0;
};
