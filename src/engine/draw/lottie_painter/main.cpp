// Draws the frames of a Lottie document in a separate process, so that a malformed document cannot crash the client.

#include <sys/prctl.h>

#include <algorithm>
#include <csignal>
#include <cstring>
#include <exception>

#include "engine/device/helper_process.h"
#include "engine/draw/lottie.h"
#include "engine/draw/lottie_shared_state.h"

int main() {
  prctl(PR_SET_PDEATHSIG, SIGKILL);  // ends with the client
  auto memory = device::SharedMemory::FromClient();
  auto& shared = *static_cast<draw::LottieSharedState*>(memory.Get());
  try {
    draw::Lottie lottie({shared.Document(), shared.documentSize});
    shared.frameCount = lottie.FrameCount();
    shared.frameRate = lottie.FrameRate();
    for (;;) {
      while (sem_wait(&shared.requestSemaphore) != 0) {  // fails if a signal interrupts it
      }
      std::ranges::copy(lottie.Draw(shared.frameNumber, shared.width, shared.height), shared.Pixels());
      shared.state = draw::LottieSharedState::Drawn;
    }
  } catch (const std::exception& exception) {
    std::strncpy(shared.error, exception.what(), sizeof shared.error - 1);
    shared.state = draw::LottieSharedState::Failed;
  }
}
