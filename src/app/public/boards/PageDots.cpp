#include "app/public/boards/PageDots.h"

#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

constexpr double side = 22, step = 32;

class PageDots : public Node {
public:
    explicit PageDots(PageView& pages) : pages(&pages) {
        lit.load("UI/helpUI/page_dot_on.png");
        plain.load("UI/helpUI/page_dot.png");
    }

protected:
    void draw(Renderer& renderer, const Affine& world, double opacity) override {
        const int count = pages ? static_cast<int>(pages->pageCount()) : 0;
        if (count < 2) return;
        for (int page = 0; page < count; ++page) {
            const Rect place{(page - (count - 1) / 2.0) * step - side / 2, -side / 2, side, side};
            (page == pages->currentPage() ? lit : plain).draw(renderer, world, place, {}, {}, opacity, {});
        }
    }

private:
    Weak<PageView> pages;
    Art lit, plain;
};

}  // namespace

void addPageDots(Node& parent, Vec2 place, PageView& pages) {
    const auto dots = make<PageDots>(pages);
    dots->setPosition(place);
    parent.addChild(dots);
}
