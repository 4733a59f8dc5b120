#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/Shared.h"
#include "engine/files/Value.h"

// The folders and files that the client keeps on the device.
class QvFileUtilsModule {
public:
    static std::string getDownloadPath();      // for the files of hot updates
    static std::string getDownloadTempPath();  // for a download that isn't finished
    static std::string getCachePath();
    static std::string getActivityPath();
    static std::string getServerListPath();
    static std::string getOriginInfoPath() { return "origin_info"; }  // the name of the build record with the addresses

    // Write and read a map that the client remembers between starts. If its file is missing or unreadable, the map is
    // empty.
    void writeCache(const engine::Value& dataMap, std::string_view fileName) const;
    engine::Value readCache(std::string_view fileName) const;

    void writeFile(std::string_view fileName, std::string_view path, std::string_view buf) const;
    std::string readFile(std::string_view fileFullName) const;
    bool isExist(std::string_view filefullname) const;
    bool deleteDir(std::string_view path) const;

    // Deletes the downloaded files if they no longer fit the installed build: if they were downloaded for an older
    // program, or if the files that ship with this one are newer than those of the update with this manifest.
    void deleteOldFiles(const std::string& manifest) const;
    void deleteDirAndWriteQvFile() const;

    bool checkTempForDowDownload() const;  // whether a download was interrupted
    void removeDownloadTemp() const;
    // Collects, in the lists below, what would have to move from the temporary folder to its place.
    void renameTempFiles() { renameTempFiles(getDownloadPath(), getDownloadTempPath()); }
    void renameTempFiles(const std::string& path, const std::string& pathTemp);

    static constexpr std::string_view server_list_filename = "server_list.json";

    std::vector<std::string> directory_Array, deleteFile_Array;
    std::vector<std::pair<std::string, std::string>> renameFile_Array;  // from, to

private:
    bool isStale(const std::string& manifest) const;
    void writeVersionMarker() const;
};
inline Shared<QvFileUtilsModule> QvFileUtils;
