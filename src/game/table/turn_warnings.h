#pragma once

namespace client {

// When a player is warned that his time runs out: so much of it is over by then.
inline constexpr double TimerFractionForText = 0.5;  // what lies over the table closes, too
inline constexpr double TimerFractionForTimerEndEffect = 0.55;
inline constexpr double TimerFractionForShakingButton = 0.75;
inline constexpr double TimerFractionForVibration = 0.75;

}  // namespace client
