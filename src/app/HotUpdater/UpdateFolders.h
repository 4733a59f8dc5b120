#pragma once

#include <functional>
#include <string>
#include <string_view>

// Where updates lie on the device. Either each has a numbered folder of its own in the download folder, and a newer one
// hides what an older one brought (CTdownloaded/CT1, CT2 ...), or all share the download folder, and a new one is made
// beside it (CTdownloaded_Temp) and moved in at the next start.
namespace UpdateFolders {

// Makes the game look for files in the updates first, and then in what it ships with. The start code calls this before
// anything else is read: files change at no other moment.
//
// Until this program has entered the game with an update, the update is on trial at each start: `trial` runs with its
// files, and throws if they are of no use. The update is then put aside, as it is after two starts that died or hung,
// and the files before it count. A newer program, or one with a newer table, may get on with updates that were put
// aside, so it tries them anew.
using Trial = std::function<void()>;
void loadSearchPaths(const Trial& trial = [] {});
void gameEntered();
// Call this when the game ends or restarts as it should, and when it goes into the background, where a phone may end
// it. This start then says nothing against the update.
void gameEnded();

// Marks a version as of no use. It is not fetched again until the program or a table is newer.
void putAside(const std::string& version, const std::string& why);
bool wasPutAside(std::string_view version);
// Returns which version was put aside and why, for telling the player and the log service. Empty if there is nothing to
// tell, or if it was told already.
std::string takeNewsOfPutAside();

// Call this if the server sells by other tables than the game shows, and offers no newer update. Returns whether a
// restart may help. It may if an update is in use, which this puts aside, or if an update was put aside when the server
// had yet other tables.
bool giveWayTo(const std::string& serverTables);

// Deletes everything that was ever downloaded. The game must be restarted at once.
void clear();

std::string numbered(int file_index);
// The numbered folder for the next update, and the manifest of what the game has now.
struct Choice {
    std::string folder, manifest;
    int file_index = 1;  // of the folder
};
Choice initDownloadPath();

// Whether the folder holds a whole update. If not, clears away what is left of it, except for downloads that can be
// resumed.
bool checkTempFile(const std::string& path);

// Returns which updater the build chooses: "divide", "single" or "package".
std::string chosenUpdater();

}  // namespace UpdateFolders
