#include "apart.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace device {

Apart::Apart(const std::function<void()>& work) : _process(fork()) {
  if (_process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    close_range(3, ~0u, 0);  // or connections of the client would stay open when it closes them
    work();
    _exit(0);
  }
}

Apart::~Apart() {
  if (!IsOver()) {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
  }
}

bool Apart::IsOver() {
  if (_process > 0 && waitpid(_process, nullptr, WNOHANG) != 0) {
    _process = -1;
  }
  return _process < 0;
}

}  // namespace device
