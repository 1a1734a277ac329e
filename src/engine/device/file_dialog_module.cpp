// A library of its own, as GTK is large and most players never choose a file.
#include <gtk/gtk.h>

#include <cstdlib>
#include <stdexcept>

#include "file_dialog.h"

namespace device {

namespace {

/// Whether the desktop has a dialog of its own, for which it has to be asked over the bus.
bool HasPortal() {
  GDBusConnection* bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
  if (!bus) {
    return false;
  }
  constexpr int Milliseconds = 1000;
  GVariant* answer = g_dbus_connection_call_sync(
      bus, "org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop", "org.freedesktop.DBus.Properties",
      "Get", g_variant_new("(ss)", "org.freedesktop.portal.FileChooser", "version"), nullptr, G_DBUS_CALL_FLAGS_NONE,
      Milliseconds, nullptr, nullptr);
  g_object_unref(bus);
  if (answer) {
    g_variant_unref(answer);
  }
  return answer;
}

/// Shows the desktop's dialog, or else that of GTK.
class GtkFileDialog final : public FileDialog {
 public:
  explicit GtkFileDialog(FileType type) {
    static const bool HasGtk = [] {
      setenv("GTK_USE_PORTAL", HasPortal() ? "1" : "0", 1);
      setenv("GDK_GL", "disable", 1);  // as pages need it, and GTK asks only once
      gtk_disable_setlocale();         // or numbers would be written in another way from now on
      return gtk_init_check(nullptr, nullptr);
    }();
    if (!HasGtk) {
      throw std::runtime_error("There are no file dialogs without a display.");
    }
    _dialog = gtk_file_chooser_native_new(nullptr, nullptr, GTK_FILE_CHOOSER_ACTION_OPEN, nullptr, nullptr);
    if (type == FileType::Picture) {
      GtkFileFilter* filter = gtk_file_filter_new();
      for (const char* name : {"image/jpeg", "image/png", "image/webp"}) {
        gtk_file_filter_add_mime_type(filter, name);
      }
      gtk_file_filter_set_name(filter, "JPEG, PNG, WebP");  // the same in all languages
      gtk_file_chooser_add_filter(GTK_FILE_CHOOSER(_dialog), filter);
    }
    g_signal_connect(_dialog, "response", G_CALLBACK(OnResponse), this);
    gtk_native_dialog_show(GTK_NATIVE_DIALOG(_dialog));
  }

  ~GtkFileDialog() override {
    gtk_native_dialog_destroy(GTK_NATIVE_DIALOG(_dialog));
    g_object_unref(_dialog);
    Iterate();
  }

  std::optional<std::string> Step() override {
    Iterate();
    return _path;
  }

 private:
  static void Iterate() {
    while (g_main_context_iteration(nullptr, false)) {
    }
  }

  static void OnResponse(GtkNativeDialog* dialog, int response, GtkFileDialog* self) {
    char* path = response == GTK_RESPONSE_ACCEPT ? gtk_file_chooser_get_filename(GTK_FILE_CHOOSER(dialog)) : nullptr;
    self->_path = path ? path : "";
    g_free(path);
  }

  GtkFileChooserNative* _dialog = nullptr;
  std::optional<std::string> _path;
};

}  // namespace

}  // namespace device

extern "C" device::FileDialog* OpenFileDialog(device::FileType type) { return new device::GtkFileDialog(type); }
