#pragma once

// The player's `guide` tells how far the tutorial has come.
namespace tutorial {

inline constexpr int restaurantOpens = 100;
inline constexpr int firstStepsDone = 800;
inline constexpr int furnitureLesson = 1000;  // brings the gold for it
inline constexpr int petLesson = 5000;        // brings a pet and its treats; then the tutorial lets the player go
inline constexpr int finished = 10000;

inline constexpr int lessonPet = 6009, lessonTreat = 50016;
inline constexpr int lessonTreats = 11, lessonLevel = 10;  // the treats take the pet to this favour level

}  // namespace tutorial
