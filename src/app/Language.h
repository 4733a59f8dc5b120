#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "engine/Strings.h"
#include "rules/tables/Columns.h"

// Every fixed message, title and label that the code shows: Language->updater.title_fail. Texts with placeholders are
// called with their values: Language->menuui.ct_level_open(8). Lists count from 1, like the numbers that pick from
// them.
// The texts are in res/data/language.json under the same groups and keys; a missing one shows its own name and is
// logged. Each domain declares its groups in its own header in texts/, so that a new text rebuilds only that domain.
namespace texts {

template <int places>
class Format {
public:
    template <class... Values>
    requires(sizeof...(Values) == places)
    std::string operator()(const Values&... values) const {
        return engine::formatText(pattern, values...);
    }

    std::string pattern;
};

// A list that counts from 1. For a number that it doesn't have, it returns an empty entry.
template <class Entry>
class Numbered {
public:
    const Entry& operator[](int number) const {
        static const Entry none{};
        return number >= 1 && number <= count() ? entries[static_cast<std::size_t>(number - 1)] : none;
    }
    int count() const { return static_cast<int>(entries.size()); }

    std::vector<Entry> entries;
};
using List = Numbered<std::string>;

#define FORMATS(places, ...) TABLE_COLUMNS(texts::Format<places>, __VA_ARGS__)
#define LISTS(...) TABLE_COLUMNS(texts::List, __VA_ARGS__)
#define GROUP(type, name) TABLE_COLUMNS(type, name)

// The texts that belong to no group.
struct General {
    COLUMNS;
    LISTS(Attr_Name);
    LISTS(ButtonTalk);               // what the main screen's speech bubble says
    GROUP(Numbered<List>, jianbao);  // for each criterion of the business report: good, fair, poor

    TEXTS(EndGameMsg, EndGameName, error_msg, get_succeed, is_on_open, is_summon_one, is_summon_ten, msg_kick_off);
    TEXTS(not_enough_ctlevel, not_enough_gold, not_enough_metarial, not_enough_money, not_enough_pink_diamond);
    TEXTS(not_enough_playlevel, not_open, not_reward_get, not_summon_book, open_lose, pay_not_oepn, system_msg);
    TEXTS(title_kick_off, wait_guke_find);
    FORMATS(1, ctlevel_less_than, next_level_need, not_enough_prop, playlevel_less_than);
    FORMATS(2, need_update, role_level_up_enegry);
};

struct Activities;
struct Adverts;
struct Bag;
struct Chapters;
struct Chat;
struct ChatLength;
struct Decorating;
struct Errors;
struct Friends;
struct Furniture;
struct GoldQuestion;
struct Guide;
struct GuildWar;
struct Information;
struct KoreaOnly;
struct League;
struct Login;
struct Mail;
struct MainScreen;
struct Map;
struct Market;
struct MarketNotices;
struct Missions;
struct Pay;
struct PayKorea;
struct Pet;
struct PetNotes;
struct Pets;
struct Presents;
struct Rank;
struct RecipeLevel;
struct Recipes;
struct Role;
struct Settings;
struct Simulation;
struct Staff;
struct Tips;
struct Updater;
struct VipCustomers;
struct VipStore;

}  // namespace texts

class LanguageModule : public texts::General {
    class Source;
    template <class Group>
    const Group& group(std::string_view key);

    std::shared_ptr<Source> source;  // holds the groups

public:
    LanguageModule();

    const texts::Activities& activityui = group<texts::Activities>("activityui");
    const texts::Decorating& adorn = group<texts::Decorating>("adorn");
    const texts::Adverts& adui = group<texts::Adverts>("adui");
    const texts::Bag& bagui = group<texts::Bag>("bagui");
    const texts::Chapters& chapter = group<texts::Chapters>("chapter");
    const texts::Chat& chatui = group<texts::Chat>("chatui");
    const texts::ChatLength& CTChat = group<texts::ChatLength>("CTChat");
    const texts::Errors& err = group<texts::Errors>("err");
    const texts::Friends& friend_ = group<texts::Friends>("friend");
    const texts::Furniture& furnitureui = group<texts::Furniture>("furnitureui");
    const texts::GoldQuestion& goldui = group<texts::GoldQuestion>("goldui");
    const texts::Guide& guideui = group<texts::Guide>("guideui");
    const texts::GuildWar& guild_war = group<texts::GuildWar>("guild_war");
    const texts::Information& informationui = group<texts::Information>("informationui");
    const texts::MarketNotices& Japan_Market_Content = group<texts::MarketNotices>("Japan_Market_Content");
    const texts::KoreaOnly& KOREAUI = group<texts::KoreaOnly>("KOREAUI");
    const texts::League& leagueui = group<texts::League>("leagueui");
    const texts::Login& loginui = group<texts::Login>("loginui");
    const texts::Mail& mailui = group<texts::Mail>("mailui");
    const texts::MainScreen& mainui = group<texts::MainScreen>("mainui");
    const texts::Market& marketui = group<texts::Market>("marketui");
    const texts::Recipes& menuui = group<texts::Recipes>("menuui");
    const texts::Missions& missionui = group<texts::Missions>("missionui");
    const texts::Pay& payui = group<texts::Pay>("payui");
    const texts::PayKorea& payuikorea = group<texts::PayKorea>("payuikorea");
    const texts::Presents& persentui = group<texts::Presents>("persentui");
    const texts::Pet& pet = group<texts::Pet>("pet");
    const texts::Staff& petManage = group<texts::Staff>("petManage");
    const texts::PetNotes& petnote = group<texts::PetNotes>("petnote");
    const texts::Pets& petui = group<texts::Pets>("petui");
    const texts::Rank& rank = group<texts::Rank>("rank");
    const texts::Role& roleui = group<texts::Role>("roleui");
    const texts::Simulation& searchpath = group<texts::Simulation>("searchpath");
    const texts::Settings& setui = group<texts::Settings>("setui");
    const texts::VipStore& storeui = group<texts::VipStore>("storeui");
    const texts::Map& tilemap = group<texts::Map>("tilemap");
    const texts::Tips& tipui = group<texts::Tips>("tipui");
    const texts::RecipeLevel& UIFONT = group<texts::RecipeLevel>("UIFONT");
    const texts::Updater& updater = group<texts::Updater>("updater");
    const texts::VipCustomers& vipui = group<texts::VipCustomers>("vipui");
};
inline Shared<LanguageModule> Language;
