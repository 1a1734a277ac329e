/*
 * Shows a prize with separated digits, and pulses the indicator between an opacity of 0.7 and 0,
 * one second per cycle, without end.
 */
#include "wheel_slot.h"

#include "engine/scene/ease.h"
#include "engine/scene/motion.h"
#include "engine/scene/steps.h"
#include "util/text_helper.h"

namespace client {

void WheelSlot::SetValue(int value) { _text->SetText(ToSeparatedString(value)); }

void WheelSlot::ShowActiveSlotIndicator() {
  constexpr float Seconds = 0.5f;
  Play(Fade(*_indicator, 0.7f, Seconds, Ease::InOutSine)).Then(Fade(*_indicator, 0, Seconds, Ease::InOutSine)).Repeat();
}

}  // namespace client
