#pragma once

#include <array>
#include <vector>

#include "app/CTGuide/GuideLines.h"
#include "app/ScreenLayer.h"

// Shows what the tutorial says: the speaker's portrait and a speech box. A tap shows the next line; after the last one,
// `callfunc` is called.
class CTGuideLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 150;

    // Without `callfunc` it is a caption: it shows its first line and lets touches through. With `open_key`, the text
    // is there at once instead of being typed.
    CTGuideLayer(std::vector<GuideLine> lines, std::function<void()> callfunc, bool open_key = false);

    // Keeps these parts of the screen in sight: the speaker changes sides, or gets smaller. Where there is no room for
    // him, only his head is shown, on the box.
    void keepClearOf(std::vector<engine::Rect> areas);
    // Turns a caption into a strip below the currency bar, with the speaker's head, so that the restaurant stays in
    // sight.
    void standAbove();

private:
    enum Side { left = 1, right, centre };
    struct Stand {
        int side = left;
        double boxLift = 0, portraitScale = 1;
    };
    struct Portrait {
        int pet_id = 0;
        engine::Ref<engine::Node> figure;
    };

    void next();
    void UpdataLayer();
    void showText(const GuideLine& line);
    void OpenDaziji(engine::Label& label, const std::string& text);
    void fitBox(engine::Size words);
    void place();
    bool isClear(Stand stand) const;
    double footing() const;
    engine::Vec2 feetOf(Stand stand) const;
    engine::Vec2 boxOf(Stand stand) const;

    const std::vector<GuideLine> Talk_Data;
    std::size_t Talk_Index = 0;
    std::function<void()> callfunc;
    const bool open_key;
    std::array<Portrait, centre + 1> FixData;  // by the side that the lines name
    Stand stand;
    const double growth;  // on a tablet, the box and its letters are larger
    double zoom;          // of the box
    engine::Size boxSize;
    std::vector<engine::Rect> avoided;
    bool isStrip = false;
};
