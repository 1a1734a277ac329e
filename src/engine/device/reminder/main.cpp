// Shows the reminders of the client when they are due, even after the client has exited. See notifications.h.

#include <unistd.h>

#include "engine/device/notifications.h"

int main(int count, char** arguments) {
  if (count != 2 || daemon(1, 0) != 0) {
    return 1;
  }
  device::Notifications::ShowReminders(arguments[1]);
}
