#pragma once

namespace client {

// The player is warned when these fractions of the turn time have passed.
inline constexpr double ReminderTimerFraction = 0.5;  // open dialogs are also closed then
inline constexpr double TimerFractionForTimerEndEffect = 0.55;
inline constexpr double TimerFractionForShakingButton = 0.75;
inline constexpr double TimerFractionForVibration = 0.75;

}  // namespace client
