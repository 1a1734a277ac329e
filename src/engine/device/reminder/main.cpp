// Waits for the time of the reminders that the client has left, see notifications.h.

#include <unistd.h>

#include "engine/device/notifications.h"

int main(int count, char** arguments) {
  if (count != 2 || daemon(1, 0) != 0) {
    return 1;
  }
  device::Notifications::Show(arguments[1]);
}
