#include "server/tables.h"

#include "rules/Digest.h"
#include "rules/tables/Loader.h"
#include "server/files.h"

Tables::Tables(const std::filesystem::path& folder, const engine::Catalogue& language) {
    Digest read;
    const Source source = [&](const std::string& name) -> std::optional<std::string> {
        const auto text = readFile(folder / name);
        if (!text) return {};
        read.add(*text);
        return language.inJson(*text);
    };
    load(source);
    digest = read.text();
    tables::eachColumn(*this, [&source](const char* name, auto& table) { tables::load(table, name, source); });
}

int Tables::constant(std::string_view key) const {
    if (!st_const_data.find(key)) throw std::runtime_error("st_const_data has no " + std::string(key));
    return st_const_data.number(key);
}
