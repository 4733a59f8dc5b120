#pragma once

#include "app/HotUpdater/HotUpdater.h"

// Keeps every update in a folder of its own, and never touches a finished one again.
class HotUpdaterDivide : public HotUpdater {
public:
    using HotUpdater::HotUpdater;

    // For development builds: compares the files of the newest update with the digests that ship with the game, and
    // shows the first difference. Does nothing once a start has found the update whole.
    void checkMD5Assets() const;

protected:
    Place choosePlace() override;
    std::uint64_t neededSize(const std::vector<ManifestPackage>& changed) const override;
    void UpdateFinished() override;
};
