#pragma once

#include "app/HotUpdater/HotUpdater.h"

// Keeps all updates in the one download folder.
class HotUpdaterOld : public HotUpdater {
public:
    using HotUpdater::HotUpdater;

    // Throws away what was downloaded, and starts over once the player has read why.
    void ClearAndReupdate();

protected:
    Place choosePlace() override;
    std::uint64_t neededSize(const std::vector<ManifestPackage>& changed) const override;
    void onUpdateError(const Event& event) override;
    void onUnzipError(const Event& event) override;
};
