#pragma once

class LayoutMap;
struct ThemeLeagueRow;

// What the league's screen tells of the theme: its name, the hours and the tastes that the judges like.
void showPoster(const LayoutMap& scene, const ThemeLeagueRow& theme);
// Japan has another in its place, with the cuisine and the dish of the day.
void showJapanPoster(const LayoutMap& scene, const ThemeLeagueRow& theme);
