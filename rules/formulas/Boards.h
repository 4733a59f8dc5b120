#pragma once

#include <cstdint>
#include <optional>

// The boards on which players are ranked. Client and server name a board by its number.
namespace boards {

enum Id { chapterEvent = 100, popularity, income, profit, pets, recipes, favour, stories, league, businessContest };

inline constexpr int gradeCount = 16;
inline constexpr int listed = 50;  // how many places of a board are listed

// Popularity, income and profit have a board for each grade.
constexpr bool isPerGrade(int board) { return board >= popularity && board <= profit; }
constexpr int getTypeId(int board, int grade) {
    switch (board) {
        case income:
            return 1100 + grade;
        case popularity:
            return 1100 + gradeCount + grade;
        case profit:
            return 1100 + 2 * gradeCount + grade;
    }
    return board;
}
// The board that decides who is promoted from the grade and who is demoted.
constexpr int ofGrade(int grade) { return getTypeId(income, grade); }

struct GradeBoard {
    int board, grade;
};
constexpr std::optional<GradeBoard> gradeBoardOf(int id) {
    for (const int board : {popularity, income, profit}) {
        const int first = getTypeId(board, 1);
        if (id >= first && id < first + gradeCount) return GradeBoard{board, id - first + 1};
    }
    return {};
}

// The board for the adverts of the next hour. Players bid for it during `hour`.
constexpr int advertContest(int hour) { return 1000 + hour + 1; }
// The board for the adverts that run during `hour`. Players bid for it in the hour before.
constexpr int runningContest(int hour) { return advertContest((hour + 23) % 24); }

constexpr int percent(std::int64_t part, std::int64_t whole) { return whole > 0 ? int(part * 100 / whole) : 0; }

}  // namespace boards
