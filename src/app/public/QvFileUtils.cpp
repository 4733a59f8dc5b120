#include "app/public/QvFileUtils.h"

#include <stdexcept>

#include "app/HotUpdater/Manifest.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"

using engine::files;

namespace {

constexpr const char* versionMarker = "qvversion";

std::int64_t nativeVersion() { return engine::platform.global("info")["cpp_version"].integer(); }

}  // namespace

std::string QvFileUtilsModule::getDownloadPath() { return files.writablePath() + "CTdownloaded"; }
std::string QvFileUtilsModule::getDownloadTempPath() { return files.writablePath() + "CTdownloaded_Temp"; }
std::string QvFileUtilsModule::getCachePath() { return files.writablePath() + "QVcache"; }
std::string QvFileUtilsModule::getActivityPath() { return getDownloadPath() + "/activity"; }
std::string QvFileUtilsModule::getServerListPath() {
    return getDownloadPath() + "/" + std::string(server_list_filename);
}

void QvFileUtilsModule::writeCache(const engine::Value& dataMap, std::string_view fileName) const {
    writeFile(fileName, getCachePath(), engine::toPropertyList(dataMap));
}

engine::Value QvFileUtilsModule::readCache(std::string_view fileName) const {
    const auto read = engine::fromPropertyList(readFile(getCachePath() + "/" + std::string(fileName)));
    return read && read->isMap() ? *read : engine::Value(engine::Value::Map{});
}

void QvFileUtilsModule::writeFile(std::string_view fileName, std::string_view path, std::string_view buf) const {
    const std::string full = std::string(path) + "/" + std::string(fileName);
    if (!files.write(full, buf)) throw std::runtime_error("打开文件错误，路径：" + full);
}

std::string QvFileUtilsModule::readFile(std::string_view fileFullName) const { return files.read(fileFullName); }
bool QvFileUtilsModule::isExist(std::string_view filefullname) const { return files.exists(filefullname); }
bool QvFileUtilsModule::deleteDir(std::string_view path) const {
    return files.folderExists(path) && files.removeFolder(path);
}

void QvFileUtilsModule::writeVersionMarker() const {
    const std::string marker = getDownloadPath() + "/" + versionMarker;
    // If the disk is full, the log says so. The game starts all the same, and writes the marker at the next start.
    if (!files.write(marker, std::to_string(nativeVersion()))) files.remove(marker);
}

// Deletes the downloaded files. The marker is empty until all are deleted, so that the next start deletes the rest if
// this is interrupted. Otherwise the game would use a half-deleted update.
void QvFileUtilsModule::deleteDirAndWriteQvFile() const {
    const std::string folder = getDownloadPath() + "/";
    files.write(folder + versionMarker, "");
    for (const auto& entry : files.list(folder)) {
        if (entry.name != versionMarker)
            entry.folder ? deleteDir(folder + entry.name) : files.remove(folder + entry.name);
    }
    writeVersionMarker();
}

// Whether the downloaded files no longer fit the installed build. Also true if their marker or manifest makes no sense.
bool QvFileUtilsModule::isStale(const std::string& manifest) const {
    const auto fetchedFor = engine::parseNumber(readFile(getDownloadPath() + "/" + versionMarker));
    if (!fetchedFor || nativeVersion() > *fetchedFor) return true;
    if (!isExist(manifest)) return false;
    const std::string version = versionOf(manifest);
    return version.empty() || isNewerVersion(versionOf(UpdateFiles::manifest), version);
}

void QvFileUtilsModule::deleteOldFiles(const std::string& manifest) const {
    if (!isExist(getDownloadPath() + "/" + versionMarker)) return writeVersionMarker();
    if (isStale(manifest)) deleteDirAndWriteQvFile();
}

bool QvFileUtilsModule::checkTempForDowDownload() const {
    for (const auto& entry : files.list(getDownloadTempPath())) {
        if (!entry.folder && UpdateFiles::isLeftover(entry.name)) return true;
    }
    return false;
}

void QvFileUtilsModule::removeDownloadTemp() const { deleteDir(getDownloadTempPath()); }

void QvFileUtilsModule::renameTempFiles(const std::string& path, const std::string& pathTemp) {
    for (const auto& entry : files.list(pathTemp)) {
        const std::string target = path + "/" + entry.name, source = pathTemp + "/" + entry.name;
        if (entry.folder) {
            directory_Array.insert(directory_Array.begin(), target);
            renameTempFiles(target, source);
        } else {
            deleteFile_Array.insert(deleteFile_Array.begin(), target);
            renameFile_Array.insert(renameFile_Array.begin(), {source, target});
        }
    }
}
