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
    bool Brush_ON_OFF = false;  // a drag lays one copy after another

    // ---- as the server knows them ----
    using Copies = std::map<int, std::vector<int>>;  // level: ids of the stored copies; no list is empty
    std::map<int, AdornRecord> OnMap_Adorn_Data;     // by id; during a visit those of the host
    std::map<int, Copies> OnBag_Adorn_Data;          // by config id

    // Takes records as the server sends them, and gives what was bought its ids.
    template <class Records>
    void initAdornData(const Records& records) {
        for (const auto& record : records) SetAdornData(record);
        // A purchase may be answered in several messages; the rest waits until one says that there is no more.
        if (records.empty()) Local_New_Adorn.clear();
    }
    template <class Groups>
    void initBagAdornData(const Groups& groups) {
        for (const auto& group : groups) {
            for (const int id : group.id()) store(group.config_id(), group.level(), id);
        }
    }
    // Copies that have been raised, stored and placed ones.
    template <class Records>
    void ChangeAdornData(const Records& records) {
        for (const auto& record : records) raiseStored(record);
    }
    template <class Records>
    void UpdataAdornLevel(const Records& records) {
        for (const auto& record : records) raisePlaced(record);
    }
    // Forgets what was placed, and every edit that is not saved. The map is to be built again.
    void forgetPlaced();

    // ---- the warehouse ----
    void addAdornToBag(int config_id, int level, int id);
    // False when it was not there.
    bool removeBagProp(int config_id, int id);
    std::map<int, Copies> getSortAdornData(int furniture_type) const;  // by config id
    // The first copies of a level; all of them without a count.
    std::vector<int> getBagsId(int config_id, int level, std::optional<int> count = {}) const;
    void sellAdornData(const std::vector<int>& ids);

    // Takes a copy out, to be put down: one of this level, or the best one.
    std::optional<int> getRemoveBagId(int config_id, int level);
    struct Copy {
        int id, level;
    };
    std::optional<Copy> getBagAdornData(int config_id);

    // On the map and stored. A door on the map doesn't count, so that another can be bought.
    int getAdornNumForType(int config_id, int furniture_type) const;
    // One more copy to put down: the best stored one, else one to be bought. Nothing when the player may have no more,
    // which he is told, or when it is not for sale.
    using LimitText = std::function<std::string(const FurnitureRow&)>;
    std::optional<AdornRecord> takeCopy(int furniture_type, int config_id, const LimitText& limitText = {});
    // Back to where it came from: the warehouse, or the shop.
    void takeOffMap(AdornNode& node);

    // ---- what is being arranged ----
    bool isArranging = false;
    // The room has grown. It stays as it is until an editing is saved or left, which would be lost otherwise, and until
    // no other window lies over it either.
    bool roomWaits = false;
    void letRoomGrow();
    std::map<int, engine::Ref<AdornNode>> Local_move_Adorn;  // owned ones that were put down, moved or turned
    std::map<int, AdornRecord> Local_remove_Adorn;           // owned ones that were taken off the map
    std::vector<engine::Ref<AdornNode>> Local_Add_Adorn;     // not paid for yet: each is a unit of the cart
    std::vector<engine::Ref<AdornNode>> Local_New_Adorn;     // those of the latest save, until they have their ids
    void AddLocalData(AdornNode& node);
    // It leaves the map; an owned one is stored at once.
    void RemoveLocalData(AdornNode& node);
    void CleanLocalData();
    // Whether anything would be lost with the editing, on the map or in the cart.
    bool isChanged() const;

    // Units of the cart: those that stand on the map, those that don't, and taking the latest of the former out again.
    int getShopAdornNums(int config_id) const;
    int getUnplacedNums(int config_id) const;
    void removeShopAdorn(int config_id, int count);

    // ---- whether the restaurant can open like this ----
    struct Fault {
        std::string text;  // in the player's words
        std::optional<TilePoint> cell;
        engine::Ref<StandingAdorn> cutOff;  // the piece that nobody gets to
    };
    // What the restaurant works with, with its size and the cells that lead to it, the nearest to the door first.
    struct OnAdorn_Data {
        std::vector<std::shared_ptr<PropInfoItem>> tables, stoves, checkouts;  // the largest stove first
        engine::Ref<AdornNode> door;
        std::optional<Fault> fault;  // the first one; none when the restaurant can open
        explicit operator bool() const { return !fault; }
    };
    OnAdorn_Data GetAdornCheckData() const;
    // Tells the player what is wrong, and marks what is cut off.
    static void tellFault(const OnAdorn_Data& found);
    // How many chefs have a place.
    int getStoveNums() const;

    // ---- the end of an editing ----
    struct Changes {
        std::map<int, std::vector<AdornRecord>> purchases;  // by Furniture_Type; copies from the map, without an id
        std::vector<AdornRecord> placements;                // owned ones: put down, moved, turned, then taken off
    };
    // What the server has to be asked for. Nothing when all is as it was, or must not stay as it is: the player has
    // been told which.
    std::optional<Changes> SavePreviewData();
    // The map returns to what the server knows.
    void CancelPreviewData();

private:
    // Also during a visit, which keeps them aside.
    std::map<int, AdornRecord>& ownPlaced();
    void SetAdornData(const wire::AdornData& data);
    void store(int config_id, int level, int id);
    void raiseStored(const wire::AdornData& data);
    void raisePlaced(const wire::AdornData& data);
    void dropChanges();
    std::optional<Fault> faultOfPurchase(const Changes& changes) const;
};
inline Shared<CTAdornDataModule> CTAdornData;
