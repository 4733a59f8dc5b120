#pragma once

// Numbers that the client, the server and the static tables share.

// The kind of thing that a reward gives. It says which table the reward's item id refers to.
enum Reward_Type : int {
    RW_HERO = 1,         // a pet of st_pet
    RW_MENU = 2,         // a recipe of st_menu
    RW_EQUIP = 3,        // nothing to show
    RW_ADORN = 4,        // a decoration of st_res_furniture
    RW_PROP = 5,         // an item or a currency of st_prop
    RW_ICON = 6,         // a head icon of st_head; the number is seconds, -1 for ever
    RW_REWARD_POOL = 7,  // drawn by the server, nothing to show
    RW_MATERIALS = 8,    // a material of st_menu_material; the number is seconds, -1 for ever
    RW_ICON_RIM = 9,     // a skin of st_pet_skin
};

// Currencies are rows of st_prop like every item, but their amounts are held in the player's record.
enum propType : int {
    PROP_GOLD_ID = 1,
    PROP_PINK_DIAMOND_ID = 2,  // bought with money
    PROP_BLUE_DIAMOND_ID = 3,
    PROP_ZELK_COIN_ID = 4,  // badges, spent on staff
    PROP_SCENE_EXP_ID = 5,  // restaurant experience
    PROP_EXP_ID = 6,        // player experience
    PROP_ADORN_COIN_ID = 7,
    PROP_FRIEND_POINT = 8,
    PROP_AD_COIN = 9,
    PROP_PACK = 10,
};

// Items that the code asks for by their id.
enum Item_Id : int {
    ITEM_SUMMON_TICKET = 50001,
    ITEM_PET_NOTE = 50008,
    ITEM_DOG_LOYALTY = 50021,
    ITEM_CAT_LOYALTY = 50022,
    ITEM_SKILL_CAN = 50023,
    ITEM_UNIQUE_SKILL = 50024,
    ITEM_SUMMON_TICKET2 = 50026,
};

enum Shop_Type : int {
    Adorn_Type = 1,  // decorations
    Toy_Type = 2,    // what pets like
    Skin_Type = 3,
    Material_Type = 4,  // the ingredient market
    Relish_Type = 5,    // the seasoning market
};

// Kinds of decoration.
enum Furniture_Type : int {
    FURNITURE_FLOOR = 1,
    FURNITURE_TABLE = 2,
    FURNITURE_CHECKOUT = 3,
    FURNITURE_STOVE = 4,
    FURNITURE_WALLPAPER = 5,
    FURNITURE_WALL_ORNAMENT = 6,
    FURNITURE_FLOOR_ORNAMENT = 7,
    FURNITURE_DOOR = 8,
};

// A decoration stands in the restaurant or lies in the warehouse.
enum AdornState : int { PLACED = 1, STORED };

// What using an item of st_prop does; 0 = nothing.
enum UseType : int { GIFT_PACK = 1, RECIPE_BOOK = 2, TREAT = 5 };

enum Species : int { DOG = 1, CAT };
enum StaffJob : int { MANAGER = 1, CHEF, WAITER };

enum Mission_Type : int {
    MISSION_TYPE_MAIN = 1,
    MISSION_TYPE_LINE = 2,  // side missions
    MISSION_TYPE_EVERY = 3,
    MISSION_TYPE_WEEK = 4,
    MISSION_TYPE_SEVEN = 5,
    MISSION_TYPE_ECHIE = 6,  // achievements
    MISSION_TYPE_LIMIT = 7,
};

// Rarity of pets and skins.
enum class Pet_Type { N = 1, R = 2, SR = 3, UR = 4, MR = 5 };

inline constexpr int MaxLineMissionDay = 10;  // side missions a day
inline constexpr int Default_headId = 6001;
inline constexpr int Max_Break_level = 5;
inline constexpr int Max_CT_Level = 15;
inline constexpr int Max_Role_Level = 2000;
inline constexpr int Max_Vip_Level = 12;
