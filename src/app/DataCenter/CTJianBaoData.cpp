#include "app/DataCenter/CTJianBaoData.h"

#include <algorithm>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/RestaurantEvents.h"

void CTJianBaoDataModule::countGuest(const customers::Verdict& verdict) {
    ++Guke_Num;
    for (std::size_t i = 0; i < OK_Num.size(); ++i) OK_Num[i] += verdict.met[i];
}

std::array<double, customers::CRITERION_COUNT> CTJianBaoDataModule::getValueForNum() const {
    std::array<double, customers::CRITERION_COUNT> scores{};
    for (std::size_t i = 0; i < scores.size() && Guke_Num > 0; ++i)
        scores[i] = 10.0 * std::max(OK_Num[i], 0) / Guke_Num;
    return scores;
}

void CTJianBaoDataModule::addJianBaoLayer() {
    QvEventCenter->DispichEvent(QvEvent::addJianBaoLayer);
    reset();
}
