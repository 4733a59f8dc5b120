#pragma once

#include <optional>
#include <string>

#include "engine/scene/Node.h"

namespace engine {

// A web page inside the game. The phone's native side draws it above everything else, at the node's place and while the
// node is shown. It is controlled through the platform's bridge, class "WebView", with the view's number first:
//     open(number, address)   place(number, left, top, width, height)   hide(number)   close(number)
// Places are pixels of the window. A page is hidden until it is placed.
class WebView : public Node {
public:
    // Whether the device has web views. A desktop has none: there, a page can only be opened in the browser
    // (Platform::openBrowser).
    static bool isOffered();

    // Only web addresses are loaded.
    WebView(std::string address, Size size);
    ~WebView() override;

    void animate(double) override { follow(); }

protected:
    void onEnter() override;
    void onLeave() override;

private:
    void follow();

    std::string address;
    std::optional<Rect> placed;
    bool open = false;
};

}  // namespace engine
