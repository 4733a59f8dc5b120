#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "app/ScreenLayer.h"
#include "rules/tables/RecipeRows.h"

// The ingredients or the seasonings in stock, with the time that each had left when the popup opened.
class MaterialExistsShowLayer : public ScreenLayer {
public:
    explicit MaterialExistsShowLayer(int material_type);

private:
    enum Order { byQuality = 1, byTimeLeft };
    struct Stock {
        const MaterialRow* row;
        std::int64_t num;          // seconds in all, or forEver
        std::int64_t remain_time;  // seconds, or forEver
    };

    void sortOnEvent(Order order);
    void showWholeRows();
    void showSortPanel(bool open);
    static void setCellData(const LayoutMap& cell, const Stock& stock);

    std::vector<Stock> existMaterialData;
    std::optional<Order> sortType;
};

// The two buttons in the Korea edition's kitchen that open the stock.
class StockKoreaNode : public engine::Node {
public:
    explicit StockKoreaNode(engine::Node& screen);
};
