#pragma once

#include <optional>
#include <string>

#include "engine/scene/Node.h"

namespace engine {

// A web page inside the game. The phone's side draws it above everything, where the node stands and while it is shown.
// It is asked through the platform's bridge, class "WebView", with the view's number first:
//     open(number, address)   place(number, left, top, width, height)   hide(number)   close(number)
// Places are pixels of the window. A page is hidden until it is placed.
class WebView : public Node {
public:
    // A desktop has none: there a page can only go to the browser (Platform::openBrowser).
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
