#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/scene/Node.h"

namespace engine {

// The timeline of a layout. Every timeline is empty, so starting or stopping it does nothing.
class Timeline : public Object {
public:
    void play(bool /*loop*/ = false) {}
    void stop() {}
    double duration() const { return 0; }
    double speed() const { return 1; }
};

// Screens, popups and cells, designed as XML files below "layouts" and built by name.
//
//     <Node name="Scene" size="1200 800">
//       <Button name="Button_pay" at="62 -310" pin="left top" src="UI/…/a.png" pressed="UI/…/b.png"/>
//       <Layout name="FileNode_currency" src="MainUI/Node_currency" at="520 -38"/>
//     </Node>
//
// Layout.cpp lists elements and attributes. A file is parsed only once, however often it is built.
class Layouts {
public:
    struct Built {
        Ref<Node> root;  // nothing for an unknown or broken layout, which has been logged
        Ref<Timeline> animation;
    };
    // Builds the layout with this name, such as "MainUI/Node_mail" or "MainUI.Node_mail".
    Built build(std::string name);
    // Makes build() read the files again. Call this when they may have changed.
    void forget() { parsed.clear(); }

    // Places every pinned node (see Pin.h) according to its parent's present size, from the root down.
    static void arrange(Node& root);

private:
    struct Element;
    friend struct LayoutParser;
    std::shared_ptr<const Element> find(const std::string& name);
    Ref<Node> stamp(const Element& element);

    std::unordered_map<std::string, std::shared_ptr<const Element>> parsed;
    int depth = 0;
};

inline Layouts layouts;

}  // namespace engine
