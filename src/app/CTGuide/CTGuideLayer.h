#pragma once

#include <array>
#include <vector>

#include "app/CTGuide/GuideLines.h"
#include "app/ScreenLayer.h"

// The tutorial speaks: a portrait and its speech box. A tap shows the next line, the one after the last calls back.
class CTGuideLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 150;

    // Without `callfunc` it is a caption: it shows its first line and lets touches through. `open_key`: not typed.
    CTGuideLayer(std::vector<GuideLine> lines, std::function<void()> callfunc, bool open_key = false);

    // The speaker steps aside, or back, so that these parts of the screen stay in sight. Where he has no room, his head
    // stands on the box.
    void keepClearOf(std::vector<engine::Rect> areas);
    // For a caption under which the restaurant goes on: a strip below the bar with the purse, with the speaker's head.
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
    const double growth;  // with larger letters on a tablet
    double zoom;          // of the box
    engine::Size boxSize;
    std::vector<engine::Rect> avoided;
    bool isStrip = false;
};
