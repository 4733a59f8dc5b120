#pragma once

class LayoutMap;
struct ThemeLeagueRow;

// Shows the theme on the league's screen: its name, the opening hours and the tastes that the judges like.
void showPoster(const LayoutMap& scene, const ThemeLeagueRow& theme);
// The same for the Japan edition, whose poster shows the cuisine and the dish of the day instead.
void showJapanPoster(const LayoutMap& scene, const ThemeLeagueRow& theme);
