#pragma once

#include <string>

// Where the pictures of the game's things lie. Empty when there is none, except where something else stands in.
namespace IconPath {

bool checkFile(const std::string& path);

std::string PetHeadIcon(int icon_id);  // of a pet, a skin or a head icon
std::string headIcon(int head_type, int head_id);
std::string getPropIcon(int pic_id);  // of items, currencies and materials
std::string getSmallMenuIcon(int menu_id);
std::string getDecorationItem(int pic_id);
std::string skillIcon(int skill_id);
std::string skillCircle(int career_limit);

// Frames by quality. Everything above the best one has its frame.
std::string getPropQuality(int quality);
std::string getMenuQualityImage(int quality);
std::string getQualityImage(int quality);  // of decorations

}  // namespace IconPath
