#pragma once

#include <cstdlib>
#include <string>
#include <vector>

#include "app/DataCenter/tables/Columns.h"
#include "app/Shared.h"
#include "engine/Strings.h"

// Every fixed message, title and label that the code shows: Language->updater.title_fail. Those with places for values
// are called with them: Language->menuui.ct_level_open(8). Lists count from 1, as what picks from them does.
// The texts stand in res/data/language.json under the same groups and keys. A text that is missing there reads as its
// own name, with a line in the log.
namespace texts {

template <int places>
class Format {
public:
    template <class... Values>
    requires(sizeof...(Values) == places) std::string operator()(const Values&... values) const {
        return engine::formatText(pattern, values...);
    }

    std::string pattern;
};

// An entry that the list does not have is an empty one.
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

struct Activities {
    struct AssignChapter {
        COLUMNS;
        TEXTS(over_title_chapter, warn_same_chapter);
        FORMATS(1, set_chapter);
    };
    struct Chapter {
        COLUMNS;
        FORMATS(1, arrive_ct_level, isAct_Open_chapter, not_chapter_table);
    };
    struct Period {
        COLUMNS;
        FORMATS(2, month_day);
    };
    struct PropExchange {
        COLUMNS;
        TEXTS(exchange_not_num);
        FORMATS(1, exchange_times);
    };
    struct Public {
        COLUMNS;
        TEXTS(get_reward_again, not_pay_toTime);
    };
    struct Share {
        COLUMNS;
        TEXTS(share_max_num);
    };
    struct SpecialOffer {
        COLUMNS;
        FORMATS(1, offer_discount);
    };
    struct Specials {
        COLUMNS;
        TEXTS(buy_max_num, buy_not_OnTime);
    };
    struct TotalConsume {
        COLUMNS;
        TEXTS(consume_total_title, go_to_persent_title);
    };
    struct TotalPay {
        COLUMNS;
        TEXTS(pay_total_title);
    };

    COLUMNS;
    TEXTS(file_download_fail, gift_code_err, rank_reward_desc);
    FORMATS(1, rank_str);
    FORMATS(2, rank_str_str);
    LISTS(paysDesc);  // by the id of the tier
    GROUP(AssignChapter, activity_AssignChapter);
    GROUP(Chapter, activity_Chapter);
    GROUP(Period, activity_LimitMission);
    GROUP(Period, activity_MarketDiscount);
    GROUP(Period, activity_TimeRecruit);
    GROUP(PropExchange, activity_PropExchange);
    GROUP(Public, activity_Public);
    GROUP(Share, activity_Share);
    GROUP(SpecialOffer, activity_SpecialOffer);
    GROUP(Specials, activity_Specials);
    GROUP(TotalConsume, activity_TotalConsume);
    GROUP(TotalPay, activity_TotalPay);
};

struct Decorating {
    COLUMNS;
    TEXTS(adorn_place_fail, go_to_set, is_clear_adorn, is_clear_adorn_deco, is_clear_floor, is_clear_wall);
    TEXTS(least_one_chairs, least_one_kitchens, not_go_to_door, not_have_adorn, not_kitchen, not_road_chairs);
    TEXTS(not_road_door, not_road_door_cashier, not_road_door_chair, not_road_door_kitchen, only_floor_wall);
    TEXTS(only_one_cashier, put_true_position, save_succeed, unknown_adron);
    TEXTS(maxn_nums, maxn_nums_adorn, maxn_nums_floor);  // the limit follows
    FORMATS(1, maxn_num_message);                        // the limit as the Japan edition puts it
};

struct Adverts {
    COLUMNS;
    TEXTS(ad_assist_success, ad_buy_success, ad_coin_pink_diamond, default_ad_context, not_ad_coin_pay, not_join_group);
    FORMATS(1, ad_buy_title, ad_sub_rank_rank, ad_sub_rank_self_score);
    FORMATS(2, buy_time_ad);
    FORMATS(4, ad_sub_rank_title_time);
};

struct Bag {
    COLUMNS;
    TEXTS(not_select_item);
};

struct Chapters {
    COLUMNS;
    TEXTS(guke_find_time, guke_have_gold, guke_num, open_is_ok);
    FORMATS(1, is_Onchapter_open, open_people_time);
    FORMATS(2, open_people);
    FORMATS(4, get_fresh_tips, get_la_tips, get_suan_tips, get_tian_tips, get_xian_tips);  // from, to, bonus, "%"
};

struct Chat {
    COLUMNS;
    TEXTS(chat_talk_level, check_talk_person, hint_max_length, not_nil_sendmessage);
    FORMATS(1, call_share, chat_time);
};

struct ChatLength {
    COLUMNS;
    TEXTS(to_lang);
};

struct Errors {
    COLUMNS;
    TEXTS(msg_reconnect_failed, title_reconnect_failed);
};

struct Friends {
    COLUMNS;
    TEXTS(add_need_material, error_id_name, find_new_friend, friend_err_adorn, friend_max_num, friend_not_open);
    TEXTS(get_friend_point, get_max_point, give_friend_material, give_friend_point, is_add_black, is_add_friend);
    TEXTS(is_friend_me, is_not_remove_black, is_on_friend_home, is_remove_friend, MenuTimeOut, need_remove_firend);
    TEXTS(new_friend_add, not_add_self, not_find_black, not_find_friend, not_friend_verify, not_get_point);
    TEXTS(not_seed_friend, on_black_list_me, on_black_list_you, oneMenuBuyOne, seed_max_point, send_add_success);
    TEXTS(send_add_to, text_nil);
    FORMATS(1, MenuTimeOut_JP);
};

struct Furniture {
    struct Attributes {
        COLUMNS;
        TEXTS(add, minus, fanwei_zero);
        FORMATS(1, fanwei_greater_zero);
        GROUP(Numbered<Format<2>>, kinds);
        FORMATS(1, others);

        // What an attribute of a decoration does, by its kind.
        std::string describe(int kind, int amount) const {
            if (kind > 10) return others(std::abs(amount));
            return kinds[kind](amount < 0 ? minus : add, std::abs(amount));
        }
        std::string describeRange(int range) const { return range > 0 ? fanwei_greater_zero(range) : fanwei_zero; }
    };

    COLUMNS;
    TEXTS(close_prop_layer, furniture_coin_pink_diamond, item_max_level, max_buy_times, not_corgi_skip);
    TEXTS(not_friend_skip, not_level, not_save_furniture, speed_prop_save);
    FORMATS(1, not_ct_level, not_reach_level_preview);
    LISTS(not_prop_skip);  // 2 gold, 3 pink diamonds, 4 decoration coins
    GROUP(Attributes, attribute_desc);
};

struct GoldQuestion {
    COLUMNS;
    TEXTS(check_open_str, no_btn_name, yes_btn_name);
};

struct Guide {
    COLUMNS;
    TEXTS(guide_fail);  // the guide's value follows
};

struct GuildWar {
    COLUMNS;
    TEXTS(fort_world, ghost_name);
    FORMATS(1, ghost_war_report_fail, ghost_war_report_win, war_report_fail, war_report_win);
    FORMATS(4, skill_repot);
};

struct Information {
    COLUMNS;
    TEXTS(change_name, head_change, head_useing, is_switch_account, not_have_head, switch_account, use_head_overdue);
    TEXTS(useing_always);
    FORMATS(1, consume_diamond_change_name, player_id);
};

struct Notice {
    COLUMNS;
    TEXTS(title, content_desc);
};
struct MarketNotices {
    COLUMNS;
    GROUP(Numbered<Notice>, android_platform);  // the desktop's, too
    GROUP(Numbered<Notice>, ios_platform);
};

struct KoreaOnly {
    struct Materials {
        COLUMNS;
        LISTS(effect_btn_font);
    };
    struct Recipes {
        COLUMNS;
        TEXTS(input_name_title);
    };
    struct Pay {
        COLUMNS;
        TEXTS(pay_content_desc);
    };

    COLUMNS;
    GROUP(Materials, material_exites_ui);
    GROUP(Recipes, menuui);
    GROUP(Pay, payui);
};

struct League {
    struct Bands {
        COLUMNS;
        FORMATS(1, fixed);
        FORMATS(2, range);
    };

    COLUMNS;
    TEXTS(add_own_alert, league_desc, not_make_menu, not_open_league, not_open_service, not_select_menu);
    FORMATS(1, material_overdue, not_open_ct_level, rank_front);
    GROUP(Bands, rank_reward_title);
    GROUP(Bands, star_reward_title);
};

struct Login {
    COLUMNS;
    TEXTS(login_info_err, login_server_connect_err, login_fail_title, login_check_fail, server_info_miss, server_full);
    TEXTS(do_not_sync, login_waiting, WaitingHttp_Msg);
    FORMATS(2, do_not_sync_table, do_not_sync_fighting);  // the client's digest, the server's
    TEXTS(inherit_error_info, inherit_error_code, inherit_error_server, inherit_success, inherit_fail, inherit_waiting);
};

struct Mail {
    COLUMNS;
    TEXTS(last_day);
    FORMATS(1, remian_days, to_mail);
};

struct MainScreen {
    COLUMNS;
    TEXTS(customer_state_change_fail);  // the code and the customer follow
    TEXTS(news_top_level);
    FORMATS(1, customer_state_code_fail);
    FORMATS(1, coming_soon);  // the name of what is still to open
    FORMATS(1, news_popularity, news_rating);
    FORMATS(2, news_level);
};

struct Market {
    COLUMNS;
    TEXTS(exists_material);
    FORMATS(1, lime_day, not_prop_title, refresh_title);
    FORMATS(2, is_buy_goods);
};

struct Recipes {
    COLUMNS;
    TEXTS(get_friend_material, give_up_menu, is_save_grid_menu, max_menu_exp, menu_alert, menu_not);
    TEXTS(menu_produce_success, not_enought_chip, not_enought_gold, not_enought_material, not_enought_menu_chip);
    TEXTS(not_forever_material, not_front, not_last, not_menu_grid, replace_main_menu, replace_menu_name, to_spices);
    FORMATS(1, ct_level_open, is_learn_menu, material_overdue, menu_making_time, prop_unlock_grid, sure_add_menu_name);
    FORMATS(1, sure_down_menu_nam);
    FORMATS(2, is_consume_prop_unlock_grid, text_grid);
};

struct Missions {
    COLUMNS;
    TEXTS(max_receive_line_mission);
    FORMATS(1, line_mission_receive_nums);
};

struct Pay {
    COLUMNS;
    TEXTS(frist_pay_hint, is_goto_pay, pay_fail, tourist_pay_title);
    FORMATS(1, pay_success_hint);
};

struct PayKorea {
    COLUMNS;
    FORMATS(1, buy_times);
};

struct Presents {
    COLUMNS;
    TEXTS(already_sign, input_libao_code, max_reward_title);
    FORMATS(1, sign_not_full_days);
    GROUP(Numbered<Format<1>>, persent_limitation_shop);  // by the kind of limit
};

struct Pet {
    COLUMNS;
    FORMATS(1, get_new_face);
};

struct Staff {
    COLUMNS;
    TEXTS(manage_not_leave, manage_not_menu, manage_not_staff, manager_not_change, need_one_cook, need_one_fuwu);
    TEXTS(need_one_manage, not_enough_cook, not_look_me_pet, on_was_job);
    FORMATS(1, is_put_cooker, is_put_fuwu, is_put_manager, pet_out_team);
    FORMATS(2, appointment);
};

struct PetNotes {
    COLUMNS;
    TEXTS(need_pet_level, Studynoteed, StudySucceed);
    FORMATS(1, notename);
};

struct SkillCircle {
    COLUMNS;
    TEXTS(icon_id);          // the ring around the skill's picture
    TEXTS(careerLimitDesc);  // follows the skill's description
};
struct Pets {
    COLUMNS;
    TEXTS(fidelity_Max, manager_leader_not_enough, MAX_LEVEL_TITLE, not_enough_BingGan, not_enough_pet_badge);
    TEXTS(not_enough_skill_can, not_enought_prop, not_find_skill, not_last, not_open_pet_exchange, not_open_skill);
    TEXTS(not_pet, not_self_pet_change_money, pet_favour_max, prop_not_use, reset_succeed, skill_is_open);
    TEXTS(start_tx_not_find, team_favour_max, too_time_conn);
    FORMATS(1, is_activate_skill, not_reach_ct_level, not_reach_level);
    FORMATS(2, is_consume_exchange, pet_skin_buy);
    LISTS(career, ownFonts, sortFonts);
    GROUP(Numbered<SkillCircle>, skillCircle);  // by the job: manager, chef, waiter, any
};

struct Rank {
    COLUMNS;
    TEXTS(not_down_str, not_on_str, not_up_str, on_rank_down, on_rank_up);
    FORMATS(1, down_need_str, on_need_str, on_rank_grade);
    GROUP(Numbered<Format<1>>, up_need_str);  // reviews, share of the ranking
};

struct Role {
    COLUMNS;
    TEXTS(change_headui_success, change_name_success, head_always_have, head_not_unlock, judge_not, msg_change_account);
    TEXTS(please_choose_headui, please_input_name, success, titile_change_account);
};

// For the log only.
struct Simulation {
    COLUMNS;
    TEXTS(eat_error);
    FORMATS(1, customer_join_agin, customer_join_chair_agin, eat_error_title, invoicing_error, join_ct_error);
    FORMATS(2, customer_loss);  // the party, the customer
};

struct Settings {
    struct Items {
        COLUMNS;
        TEXTS(music, sound, push_lunch, push_super);
    };

    COLUMNS;
    GROUP(Items, item_name);
};

struct VipStore {
    COLUMNS;
    TEXTS(not_open_vipstore);
};

struct Map {
    COLUMNS;
    TEXTS(loading_map);
    FORMATS(2, loading_progress);
};

struct Tips {
    COLUMNS;
    FORMATS(1, reward_num_str);  // a number, or its digits in groups
    LISTS(tip_nums_type);        // follows the count, by Reward_Type
};

struct RecipeLevel {
    COLUMNS;
    TEXTS(Text_lvltip_M);
};

struct Updater {
    COLUMNS;
    TEXTS(title_need_update, title_fail, title_check_fail, msg_download_info_fail, no_loacl_Manifest);
    TEXTS(remote_Manifest_fail, title_server_stop, msg_server_stop, title_server_list_not_get);
    TEXTS(msg_server_list_not_get, title_info_not_get, msg_info_not_get, update_cpp, msg_download_err, msg_unzip_err);
    TEXTS(download_site_1, download_site_2, decompressing, sdk_login_error);
    FORMATS(1, str_server);
};

struct VipCustomers {
    COLUMNS;
    TEXTS(check_open_str, vip_gukeTime_1h, vip_gukeTime_5min, vip_has_got_first_reward);
};

}  // namespace texts

class LanguageModule {
public:
    LanguageModule();

    COLUMNS;
    GROUP(texts::Activities, activityui);
    GROUP(texts::Decorating, adorn);
    GROUP(texts::Adverts, adui);
    LISTS(Attr_Name);
    GROUP(texts::Bag, bagui);
    LISTS(ButtonTalk);  // what the main screen's speech bubble says
    GROUP(texts::Chapters, chapter);
    GROUP(texts::Chat, chatui);
    GROUP(texts::ChatLength, CTChat);
    GROUP(texts::Errors, err);
    GROUP(texts::Friends, friend_);
    GROUP(texts::Furniture, furnitureui);
    GROUP(texts::GoldQuestion, goldui);
    GROUP(texts::Guide, guideui);
    GROUP(texts::GuildWar, guild_war);
    GROUP(texts::Information, informationui);
    GROUP(texts::MarketNotices, Japan_Market_Content);
    GROUP(texts::Numbered<texts::List>, jianbao);  // of every review point: good, fair, poor
    GROUP(texts::KoreaOnly, KOREAUI);
    GROUP(texts::League, leagueui);
    GROUP(texts::Login, loginui);
    GROUP(texts::Mail, mailui);
    GROUP(texts::MainScreen, mainui);
    GROUP(texts::Market, marketui);
    GROUP(texts::Recipes, menuui);
    GROUP(texts::Missions, missionui);
    GROUP(texts::Pay, payui);
    GROUP(texts::PayKorea, payuikorea);
    GROUP(texts::Presents, persentui);
    GROUP(texts::Pet, pet);
    GROUP(texts::Staff, petManage);
    GROUP(texts::PetNotes, petnote);
    GROUP(texts::Pets, petui);
    GROUP(texts::Rank, rank);
    GROUP(texts::Role, roleui);
    GROUP(texts::Simulation, searchpath);
    GROUP(texts::Settings, setui);
    GROUP(texts::VipStore, storeui);
    GROUP(texts::Map, tilemap);
    GROUP(texts::Tips, tipui);
    GROUP(texts::RecipeLevel, UIFONT);
    GROUP(texts::Updater, updater);
    GROUP(texts::VipCustomers, vipui);

    TEXTS(EndGameMsg, EndGameName, error_msg, get_succeed, is_on_open, is_summon_one, is_summon_ten, msg_kick_off);
    TEXTS(not_enough_ctlevel, not_enough_gold, not_enough_metarial, not_enough_money, not_enough_pink_diamond);
    TEXTS(not_enough_playlevel, not_open, not_reward_get, not_summon_book, open_lose, pay_not_oepn, system_msg);
    TEXTS(title_kick_off, wait_guke_find);
    FORMATS(1, ctlevel_less_than, next_level_need, not_enough_prop, playlevel_less_than);
    FORMATS(2, need_update, role_level_up_enegry);
};
inline Shared<LanguageModule> Language;

#undef FORMATS
#undef LISTS
#undef GROUP
