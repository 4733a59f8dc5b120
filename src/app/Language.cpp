#include "app/Language.h"

#include "app/texts/ActivityTexts.h"
#include "app/texts/AdvertTexts.h"
#include "app/texts/ChatTexts.h"
#include "app/texts/FriendTexts.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/GuideTexts.h"
#include "app/texts/KoreaTexts.h"
#include "app/texts/LeagueTexts.h"
#include "app/texts/LoginTexts.h"
#include "app/texts/MainScreenTexts.h"
#include "app/texts/MarketTexts.h"
#include "app/texts/MissionTexts.h"
#include "app/texts/PetTexts.h"
#include "app/texts/ProfileTexts.h"
#include "app/texts/RecipeTexts.h"
#include "app/texts/RestaurantTexts.h"
#include "app/texts/ShopTexts.h"
#include "app/texts/StaffTexts.h"
#include "app/texts/ToolkitTexts.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/text/Catalogue.h"

namespace {

using engine::Value;

// How many values a text takes.
int placesIn(std::string_view pattern) {
    int places = 0;
    for (std::size_t at = 0; (at = pattern.find('%', at)) != pattern.npos; ++at) {
        if (pattern.substr(at, 2) == "%%")
            ++at;
        else
            ++places;
    }
    return places;
}

class Reader {
public:
    void read(std::string& text, const Value& from, const std::string& path) {
        if (!from.isText()) fault(path, "there is no text");
        text = from.isText() ? from.text() : path;
    }

    template <int places>
    void read(texts::Format<places>& format, const Value& from, const std::string& path) {
        read(format.pattern, from, path);
        if (from.isText() && placesIn(format.pattern) != places)
            fault(path, engine::formatted("there should be {} places for values", places));
    }

    template <class Entry>
    void read(texts::Numbered<Entry>& list, const Value& from, const std::string& path) {
        if (!from.isList()) fault(path, "there is no list");
        list.entries.resize(from.list().size());
        for (std::size_t i = 0; i < list.entries.size(); ++i)
            read(list.entries[i], from[i], path + "." + std::to_string(i + 1));
    }

    // Reads a group of texts. `known` is how many of its keys have been read already.
    template <class Group>
    requires requires { Group::firstColumnLine; }
    void read(Group& group, const Value& from, const std::string& path, std::size_t known = 0) {
        const bool isOuterMissing = isGroupMissing;
        if (!from.isMap()) {
            fault(path, "there is no group");
            isGroupMissing = true;
        }
        tables::eachColumn(group, [&](std::string_view name, auto& member) {
            if (name.ends_with('_')) name.remove_suffix(1);  // the code adds a "_" to names that C++ reserves
            if (!from[name].isAbsent()) ++known;
            read(member, from[name], path.empty() ? std::string(name) : path + "." + std::string(name));
        });
        if (known < from.map().size()) fault(path, "there are keys that nobody reads");
        isGroupMissing = isOuterMissing;
    }

private:
    void fault(const std::string& path, std::string_view what) const {
        if (!isGroupMissing) engine::log("language.json{}: {}", path.empty() ? "" : ", " + path, what);
    }

    bool isGroupMissing = false;
};

}  // namespace

class LanguageModule::Source {
public:
    Value file =
        engine::fromJson(engine::translated.inJson(engine::files.read("res/data/language.json"))).value_or(Value());
    std::vector<std::shared_ptr<void>> groups;
    std::size_t found = 0;
};

template <class Group>
const Group& LanguageModule::group(std::string_view key) {
    const auto group = std::make_shared<Group>();
    const Value& from = std::as_const(source->file)[key];
    Reader().read(*group, from, std::string(key));
    source->groups.push_back(group);
    if (!from.isAbsent()) ++source->found;
    return *group;
}

LanguageModule::LanguageModule() : source(std::make_shared<Source>()) {
    Reader().read(static_cast<texts::General&>(*this), source->file, "", source->found);
    source->file = {};
}
