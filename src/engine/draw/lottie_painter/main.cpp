// Draws the frames of a Lottie document for the client, which started it and ends it.

#include <sys/prctl.h>

#include <algorithm>
#include <csignal>
#include <cstring>
#include <exception>

#include "engine/device/helper_process.h"
#include "engine/draw/lottie.h"
#include "engine/draw/lottie_desk.h"

int main() {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  device::SharedMemory memory;
  auto& desk = *static_cast<draw::LottieDesk*>(memory.Get());
  try {
    draw::Lottie lottie({desk.Document(), desk.documentSize});
    desk.count = lottie.FrameCount();
    desk.rate = lottie.FrameRate();
    for (;;) {
      while (sem_wait(&desk.order) != 0) {
      }
      std::ranges::copy(lottie.Draw(desk.number, desk.width, desk.height), desk.Pixels());
      desk.state = draw::LottieDesk::Drawn;
    }
  } catch (const std::exception& problem) {
    std::strncpy(desk.fault, problem.what(), sizeof desk.fault - 1);
    desk.state = draw::LottieDesk::Broken;
  }
}
