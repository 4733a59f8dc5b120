#include "app/IconPath.h"

#include <algorithm>

#include "app/Language.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"

namespace IconPath {
namespace {

constexpr int bestQuality = 5, headTypes = 5;

template <class Value>
std::string found(std::string_view pattern, const Value& value) {
    std::string path = engine::formatText(pattern, value);
    return checkFile(path) ? path : "";
}

std::string ofQuality(std::string_view pattern, int quality) { return found(pattern, std::min(quality, bestQuality)); }

}  // namespace

bool checkFile(const std::string& path) { return engine::files.exists(path); }

std::string PetHeadIcon(int icon_id) { return found("UI/Icon/pet/%d.png", icon_id); }
std::string headIcon(int head_type, int head_id) {
    return head_type >= 1 && head_type <= headTypes ? PetHeadIcon(head_id) : "";
}
std::string getPropIcon(int pic_id) { return found("UI/Icon/prop/%d.png", pic_id); }
std::string getSmallMenuIcon(int menu_id) { return found("UI/Icon/small_menu/%d.png", menu_id); }
std::string getDecorationItem(int pic_id) { return found("UI/Icon/furniture/%d.png", pic_id); }
std::string skillIcon(int skill_id) { return found("UI/Icon/skill/%d.png", skill_id); }
std::string skillCircle(int career_limit) {
    const int job = career_limit >= 1 && career_limit <= 3 ? career_limit : 4;
    return found("UI/Icon/skill/%s.png", Language->petui.skillCircle[job].icon_id);
}

std::string getPropQuality(int quality) { return ofQuality("UI/petUI/pinzhi/pet_sxkuang_%d.png", quality); }
std::string getMenuQualityImage(int quality) { return ofQuality("UI/menuUI/menu_quality/%d.png", quality); }
std::string getQualityImage(int quality) { return ofQuality("UI/furnitureUI/furniture_diwen%02d.png", quality); }

}  // namespace IconPath
