// A separate library that FileDialog::Open loads on demand.
#include <gtk/gtk.h>

#include <cstdlib>
#include <stdexcept>

#include "file_dialog.h"

namespace device {

namespace {

/// True if the desktop provides its own file dialog to applications, over the D-Bus session bus.
bool HasPortal() {
  GDBusConnection* bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
  if (!bus) {
    return false;
  }
  constexpr int TimeoutMilliseconds = 1000;
  GVariant* response = g_dbus_connection_call_sync(
      bus, "org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop", "org.freedesktop.DBus.Properties",
      "Get", g_variant_new("(ss)", "org.freedesktop.portal.FileChooser", "version"), nullptr, G_DBUS_CALL_FLAGS_NONE,
      TimeoutMilliseconds, nullptr, nullptr);
  g_object_unref(bus);
  if (!response) {
    return false;
  }
  g_variant_unref(response);
  return true;
}

/// Shows the desktop's own file dialog, or GTK's if there is none.
class GtkFileDialog final : public FileDialog {
 public:
  explicit GtkFileDialog(FileType type) {
    static const bool HasGtk = [] {
      setenv("GTK_USE_PORTAL", HasPortal() ? "1" : "0", 1);  // GTK cancels a dialog whose portal is missing
      setenv("GDK_GL", "disable", 1);                        // web_page_module needs this, and GTK reads it only once
      gtk_disable_setlocale();                               // or GTK would change how this process formats numbers
      return gtk_init_check(nullptr, nullptr);
    }();
    if (!HasGtk) {
      throw std::runtime_error("Can't open a file dialog without a display");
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
    ProcessEvents();  // or the dialog would stay visible, because Poll is no longer called
  }

  std::optional<std::string> Poll() override {
    ProcessEvents();
    return _path;
  }

 private:
  static void ProcessEvents() {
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
