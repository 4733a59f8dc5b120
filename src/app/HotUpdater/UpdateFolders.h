#pragma once

#include <functional>
#include <string>
#include <string_view>

// Where updates lie on the device. Either each has a numbered folder of its own in the download folder, and a newer one
// hides what an older one brought (CTdownloaded/CT1, CT2 ...), or all share the download folder, and a new one is made
// beside it (CTdownloaded_Temp) and moved in at the next start.
namespace UpdateFolders {

// Puts what updates have brought in front of what the game ships with. The start code calls it before anything else is
// read: files change in no other moment.
//
// Until this program has entered the game with it, an update has to load at each start: `trial` runs with its files,
// and throws if they are of no use. It is put aside then, as it is after two starts that died or hung, and the files
// before it count. A newer program, or one with a newer table, may get on with other updates, so it tries them anew.
using Trial = std::function<void()>;
void loadSearchPaths(const Trial& trial = [] {});
void gameEntered();
// As it should: this start says nothing against the update.
void gameEnded();

// Such a version is not fetched again until the program or a table is newer.
void putAside(const std::string& version, const std::string& why);
bool wasPutAside(std::string_view version);
// Which was put aside and why, once, for telling the player and the log service. Empty when there is nothing to tell.
std::string takeNewsOfPutAside();

// The server sells by other tables than the game shows, and offers nothing newer. True when a start anew may help: an
// update is in use, which is put aside then, or was put aside while the server had yet other tables.
bool giveWayTo(const std::string& serverTables);

// Takes away all that was ever downloaded, for a game that is started anew at once.
void clear();

std::string numbered(int file_index);
// The numbered folder for the next update, and the manifest of what the game has now.
struct Choice {
    std::string folder, manifest;
    int file_index = 1;  // of the folder
};
Choice initDownloadPath();

// Whether a whole update lies in the folder. If not, what is left of it is cleared away, except for downloads that can
// be gone on with.
bool checkTempFile(const std::string& path);

// The build's choice: "divide", "single" or "package".
std::string chosenUpdater();

}  // namespace UpdateFolders
