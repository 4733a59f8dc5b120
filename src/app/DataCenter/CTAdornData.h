#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/DataCenter/AdornNode.h"
#include "app/Shared.h"

namespace wire {
class AdornData;
}
struct FurnitureRow;
struct PropInfoItem;

// The decorations that the player owns, placed and stored, and what arranging the restaurant has changed so far.
class CTAdornDataModule {
public:
    int Theme_ID = 0;
    bool Brush_ON_OFF = false;  // dragging floor tiles or wallpaper lays copies of them

    // ---- as the server knows them ----
    using Copies = std::map<int, std::vector<int>>;  // ids of the stored copies, by level; no list is empty
    std::map<int, AdornRecord> OnMap_Adorn_Data;     // by id; during a visit, the host's pieces
    std::map<int, Copies> OnBag_Adorn_Data;          // by config id

    // Stores records from the server. Pieces that were just bought get their ids from them.
    template <class Records>
    void initAdornData(const Records& records) {
        for (const auto& record : records) SetAdornData(record);
        // A purchase may be answered in several messages. An empty message says that no more will come.
        if (records.empty()) Local_New_Adorn.clear();
    }
    template <class Groups>
    void initBagAdornData(const Groups& groups) {
        for (const auto& group : groups) {
            for (const int id : group.id()) store(group.config_id(), group.level(), id);
        }
    }
    // These two take upgraded copies: the first updates the stored ones, the second those on the map.
    template <class Records>
    void ChangeAdornData(const Records& records) {
        for (const auto& record : records) raiseStored(record);
    }
    template <class Records>
    void UpdataAdornLevel(const Records& records) {
        for (const auto& record : records) raisePlaced(record);
    }
    // Forgets what was placed, and all changes that aren't saved. The map must be rebuilt afterwards.
    void forgetPlaced();

    // ---- the warehouse ----
    void addAdornToBag(int config_id, int level, int id);
    // Returns false if the copy wasn't in the warehouse.
    bool removeBagProp(int config_id, int id);
    std::map<int, Copies> getSortAdornData(int furniture_type) const;  // by config id
    // The first `count` stored copies of a level, or all of them without a count.
    std::vector<int> getBagsId(int config_id, int level, std::optional<int> count = {}) const;
    void sellAdornData(const std::vector<int>& ids);

    // These two take a copy out, to place it on the map: getRemoveBagId() one of this level, getBagAdornData() one of
    // the highest level.
    std::optional<int> getRemoveBagId(int config_id, int level);
    struct Copy {
        int id, level;
    };
    std::optional<Copy> getBagAdornData(int config_id);

    // How many copies of a decoration are on the map and in the warehouse. A door on the map doesn't count, so that
    // another can be bought.
    int getAdornNumForType(int config_id, int furniture_type) const;
    using LimitText = std::function<std::string(const FurnitureRow&)>;
    // Returns one more copy to place on the map: the best stored one, or else a new one, which goes into the cart.
    // Nothing if it isn't for sale, or if the player may not have any more. In the latter case he is told so.
    std::optional<AdornRecord> takeCopy(int furniture_type, int config_id, const LimitText& limitText = {});
    // Takes a piece back to where it came from: the warehouse, or the shop.
    void takeOffMap(AdornNode& node);

    // ---- what is being arranged ----
    bool isArranging = false;
    // The restaurant has a larger room, but the map still shows the old one. Rebuilding the map would lose the changes
    // of a player who is arranging the restaurant. So it waits until he has saved or left, or until no window covers
    // the map.
    bool roomWaits = false;
    void letRoomGrow();
    std::map<int, engine::Ref<AdornNode>> Local_move_Adorn;  // the player's pieces that were put down, moved or turned
    std::map<int, AdornRecord> Local_remove_Adorn;           // the player's pieces that were taken off the map
    std::vector<engine::Ref<AdornNode>> Local_Add_Adorn;     // not paid for yet: each piece is a unit of the cart
    std::vector<engine::Ref<AdornNode>> Local_New_Adorn;     // pieces bought with the latest save, until they have ids
    void AddLocalData(AdornNode& node);
    // Notes that a piece leaves the map. One that the player owns is in the warehouse at once.
    void RemoveLocalData(AdornNode& node);
    void CleanLocalData();
    // Whether the player would lose anything by leaving without saving, on the map or in the cart.
    bool isChanged() const;

    // How many units of this decoration in the cart are on the map, and how many aren't.
    int getShopAdornNums(int config_id) const;
    int getUnplacedNums(int config_id) const;
    // Takes the latest `count` of the units on the map off it, and out of the cart.
    void removeShopAdorn(int config_id, int count);

    // ---- whether the restaurant can open like this ----
    struct Fault {
        std::string text;  // as the player is told
        std::optional<TilePoint> cell;
        engine::Ref<StandingAdorn> cutOff;  // the piece that nobody can reach
    };
    // The furniture that the restaurant works with. Each piece has its size, and the free cells from which it can be
    // reached, the nearest to the door first.
    struct OnAdorn_Data {
        std::vector<std::shared_ptr<PropInfoItem>> tables, stoves, checkouts;  // the largest stove first
        engine::Ref<AdornNode> door;
        std::optional<Fault> fault;  // the first one; none when the restaurant can open
        explicit operator bool() const { return !fault; }
    };
    OnAdorn_Data GetAdornCheckData() const;
    // Tells the player what is wrong, and marks what is cut off.
    static void tellFault(const OnAdorn_Data& found);
    // How many stoves there are: each has room for one chef.
    int getStoveNums() const;

    // ---- saving or dropping the changes ----
    struct Changes {
        std::map<int, std::vector<AdornRecord>> purchases;  // by Furniture_Type: pieces on the map, without an id
        std::vector<AdornRecord> placements;                // owned pieces: put down, moved or turned; then taken off
    };
    // Returns what to request from the server. Nothing if nothing has changed, or if the restaurant can't stay like
    // this; the player is told which.
    std::optional<Changes> SavePreviewData();
    // Drops all changes: the map returns to what the server knows.
    void CancelPreviewData();

private:
    // The player's own placed pieces, also during a visit, when FriendData keeps them.
    std::map<int, AdornRecord>& ownPlaced();
    void SetAdornData(const wire::AdornData& data);
    void store(int config_id, int level, int id);
    void raiseStored(const wire::AdornData& data);
    void raisePlaced(const wire::AdornData& data);
    void dropChanges();
    std::optional<Fault> faultOfPurchase(const Changes& changes) const;
};
inline Shared<CTAdornDataModule> CTAdornData;
