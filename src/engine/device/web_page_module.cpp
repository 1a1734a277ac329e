// A separate library that WebPage::Open loads on demand.
#include <gtk/gtk.h>
#include <webkit2/webkit2.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <stdexcept>
#include <utility>

#include "web_page.h"

namespace device {

namespace {

std::string StringOrEmpty(const char* text) { return text ? text : ""; }

/// Returns the host, including the port if the URL has one.
std::string HostOf(const std::string& url) {
  GUri* uri = g_uri_parse(url.c_str(), G_URI_FLAGS_NONE, nullptr);
  if (!uri) {
    return "";
  }
  std::string host = StringOrEmpty(g_uri_get_host(uri));
  int port = g_uri_get_port(uri);
  g_uri_unref(uri);
  // -1 means that the URL names no port. An explicit port is kept, so port 8080 on localhost gives
  // "localhost:8080", and an entry in allowedHosts must include it to match.
  return port == -1 ? host : host + ":" + std::to_string(port);
}

// Runs once per process and remembers the result, even a failure. The environment variables and
// the locale setting must come before gtk_init_check, because they have to be in place when GTK
// starts.
bool InitGtk() {
  static const bool HasGtk = [] {
    setenv("WEBKIT_DISABLE_DMABUF_RENDERER", "1", 1);  // or WebKit would replace the client's OpenGL context
    setenv("GDK_GL", "disable", 1);                    // or GTK would do so on Wayland
    gtk_disable_setlocale();                           // or GTK would change how this process formats numbers
    if (!gtk_init_check(nullptr, nullptr)) {
      return false;
    }
    // By default, a slow tap counts as a long press and does nothing, because the context menu is disabled.
    constexpr int LongPressMilliseconds = 60000;
    g_object_set(gtk_settings_get_default(), "gtk-long-press-time", LongPressMilliseconds, nullptr);
    return true;
  }();
  return HasGtk;
}

// Renders a page into an offscreen GTK window and copies its pixels on request. WebKit reports
// through signals, whose handlers queue events in _events until PollEvents hands them over. The
// window holds one view at a time: _view, or _popupView while the page has a window open. The
// hidden _view then lives on a reference taken in OnCreate, which OnClose or the destructor
// releases.
class WebKitPage final : public WebPage {
 public:
  explicit WebKitPage(const Settings& settings) : _settings(settings) {
    // Throws before anything is created, because the destructor does not run for a constructor
    // that fails.
    if (!InitGtk()) {
      throw std::runtime_error("Can't open a web page without a display");
    }
    // An ephemeral context keeps cookies and other website data in memory, so a new page starts
    // without those of an earlier one.
    _context = webkit_web_context_new_ephemeral();
    _window = gtk_offscreen_window_new();
    // Stops GTK from painting a background, so that transparent parts of the page stay transparent
    // in TakePixels.
    gtk_widget_set_app_paintable(_window, true);
    g_signal_connect_swapped(_window, "damage-event", G_CALLBACK(OnDamage), this);
    _view = MakeView(nullptr);
    TrustCertificate();  // only now, because the network process may not know the context before its first view
    Show(_view);
  }

  /// Processes the remaining GTK events here, because PollEvents is no longer called.
  ~WebKitPage() override {
    for (WebKitWebView* view : {_view, _popupView}) {
      if (view) {
        // Comes first, or ending the process would report a termination to a page that is being
        // destroyed.
        g_signal_handlers_disconnect_by_data(view, this);
        webkit_web_view_terminate_web_process(view);  // or the process may stay alive, to be reused by another page
      }
    }
    // Also destroys the view inside. While a popup is shown, _view is outside the window and needs
    // its own release below.
    gtk_widget_destroy(_window);
    if (_popupView) {
      g_object_unref(_view);  // from OnCreate
    }
    g_object_unref(_context);
    ProcessEvents();
  }

  void Load(const std::string& url) override { webkit_web_view_load_uri(_view, url.c_str()); }
  void LoadHtml(const std::string& text) override { webkit_web_view_load_html(_view, text.c_str(), nullptr); }
  void Reload() override { webkit_web_view_reload(_view); }

  void Resize(int width, int height, float scale) override {
    _width = width;
    _height = height;
    _scale = scale;
    // A hidden view is left alone, because Show applies the current size and scale when it
    // returns.
    ResizeView(VisibleView());
  }

  std::vector<Event> PollEvents() override {
    // Runs the signal handlers first, so that the result includes what happened since the last
    // frame.
    ProcessEvents();
    return std::exchange(_events, {});
  }

  // The returned span points into _pixels, so it is valid only until the next copy or the end of
  // the page.
  std::span<const std::uint8_t> TakePixels() override {
    cairo_surface_t* surface = gtk_offscreen_window_get_surface(GTK_OFFSCREEN_WINDOW(_window));
    bool hasChanged = std::exchange(_isDamaged, false);
    if (!hasChanged || !surface) {
      return {};
    }
    // Starts from transparent pixels, because painting blends with what is there and the last
    // frame would shine through. At 800 x 600, this is 1,920,000 bytes. The cast makes the
    // multiplication run in size_t instead of int.
    _pixels.assign(static_cast<std::size_t>(_width) * _height * 4, 0);
    cairo_surface_t* copy =
        cairo_image_surface_create_for_data(_pixels.data(), CAIRO_FORMAT_ARGB32, _width, _height, _width * 4);
    cairo_t* painter = cairo_create(copy);
    cairo_set_source_surface(painter, surface, 0, 0);
    cairo_paint(painter);
    cairo_destroy(painter);
    cairo_surface_destroy(copy);
    // Swaps only after the surface is gone, because Cairo draws straight into _pixels. The bytes
    // 10, 20, 30, 255 become 30, 20, 10, 255.
    for (std::size_t i = 0; i < _pixels.size(); i += 4) {
      std::swap(_pixels[i], _pixels[i + 2]);  // BGRA to RGBA
    }
    return _pixels;
  }

  /// Sends touch events, so that a tap clicks and a drag scrolls.
  void OnFinger(FingerPhase phase, float x, float y) override {
    static const std::map<FingerPhase, GdkEventType> Types = {{FingerPhase::Down, GDK_TOUCH_BEGIN},
                                                              {FingerPhase::Move, GDK_TOUCH_UPDATE},
                                                              {FingerPhase::Up, GDK_TOUCH_END},
                                                              {FingerPhase::Cancelled, GDK_TOUCH_CANCEL}};
    GdkEvent* event = MakeEvent(Types.at(phase));
    event->touch.x = event->touch.x_root = x;
    event->touch.y = event->touch.y_root = y;
    // GDK expects milliseconds, but the clock counts microseconds.
    event->touch.time = static_cast<guint32>(g_get_monotonic_time() / 1000);
    event->touch.sequence = reinterpret_cast<GdkEventSequence*>(this);  // identifies the finger; there is only one
    // GTK finds the widget through the event's window, which MakeEvent has set.
    gtk_main_do_event(event);
    gdk_event_free(event);
  }

  void OnWheel(float steps) override {
    GdkEvent* event = MakeEvent(GDK_SCROLL);
    // The caller gives no position, so the middle of the view receives the scrolling.
    event->scroll.x = _width / 2;
    event->scroll.y = _height / 2;
    event->scroll.direction = GDK_SCROLL_SMOOTH;
    // GDK scrolls down for positive values, so 2 steps become -2 and scroll up.
    event->scroll.delta_y = -steps;
    gtk_widget_event(GTK_WIDGET(VisibleView()), event);
    gdk_event_free(event);
  }

  void OnKey(Key key, bool isShifted) override {
    static const std::map<Key, std::pair<guint, int>> Codes = {{Key::Enter, {GDK_KEY_Return, 0}},
                                                               {Key::Tab, {GDK_KEY_Tab, 0}},
                                                               {Key::Backspace, {GDK_KEY_BackSpace, 0}},
                                                               {Key::Delete, {GDK_KEY_Delete, 0}},
                                                               {Key::Left, {GDK_KEY_Left, 0}},
                                                               {Key::Right, {GDK_KEY_Right, 0}},
                                                               {Key::Up, {GDK_KEY_Up, 0}},
                                                               {Key::Down, {GDK_KEY_Down, 0}},
                                                               {Key::Home, {GDK_KEY_Home, 0}},
                                                               {Key::End, {GDK_KEY_End, 0}},
                                                               {Key::SelectAll, {GDK_KEY_a, GDK_CONTROL_MASK}},
                                                               {Key::Copy, {GDK_KEY_c, GDK_CONTROL_MASK}},
                                                               {Key::Cut, {GDK_KEY_x, GDK_CONTROL_MASK}},
                                                               {Key::Paste, {GDK_KEY_v, GDK_CONTROL_MASK}}};
    // Keys outside the table are ignored. Copy becomes C with Ctrl, and a shifted Left becomes
    // Left with Shift, which extends a selection.
    if (auto code = Codes.find(key); code != Codes.end()) {
      TypeKey(code->second.first, code->second.second | (isShifted ? GDK_SHIFT_MASK : 0));
    }
  }

  void OnText(const std::string& text) override {
    // Advances by whole UTF-8 characters, so a letter of two bytes is still one key press.
    for (const char* letter = text.c_str(); *letter; letter = g_utf8_next_char(letter)) {
      TypeKey(gdk_unicode_to_keyval(g_utf8_get_char(letter)), 0);
    }
  }

 private:
  // Handles whatever is ready without waiting for more. The null context is the default one of the
  // process, so this also serves other users of that context.
  static void ProcessEvents() {
    while (g_main_context_iteration(nullptr, false)) {
    }
  }

  void TrustCertificate() {
    if (_settings.certificate.empty()) {
      return;
    }
    // Text that is not a valid certificate gives null, and localhost then keeps the usual checks,
    // as other hosts do.
    if (GTlsCertificate* certificate = g_tls_certificate_new_from_pem(_settings.certificate.c_str(), -1, nullptr)) {
      webkit_web_context_allow_tls_certificate_for_host(_context, certificate, "localhost");
      g_object_unref(certificate);
    }
  }

  /// Creates a web view. If there is a `relatedView`, the new view shares its process.
  WebKitWebView* MakeView(WebKitWebView* relatedView) {
    // OnDecidePolicy checks navigations, while this policy limits what a page loads by itself,
    // such as scripts and images. The hosts "localhost:8080" and "*.example.com" each add one
    // https source.
    std::string sources = "default-src 'unsafe-inline' 'unsafe-eval' data: blob:";
    for (const std::string& host : _settings.allowedHosts) {
      sources += " https://" + host;
    }
    WebKitSettings* settings = webkit_settings_new();
    webkit_settings_set_hardware_acceleration_policy(settings, WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
    webkit_settings_set_enable_back_forward_navigation_gestures(settings, false);
    // Scripts may open a window without a click, and OnCreate decides whether it appears.
    webkit_settings_set_javascript_can_open_windows_automatically(settings, true);
    // Only one of the two properties is set. WebKit requires the view for a new window to be
    // related to its opener, from which it also takes the context.
    const char* contextProperty = relatedView ? "related-view" : "web-context";
    gpointer context = relatedView ? static_cast<gpointer>(relatedView) : static_cast<gpointer>(_context);
    auto* view = WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, contextProperty, context, "settings", settings,
                                              "default-content-security-policy", sources.c_str(), nullptr));
    g_object_unref(settings);
    // All zeros is fully transparent. Without it, the page would have an opaque white background.
    GdkRGBA clear{};
    webkit_web_view_set_background_color(view, &clear);
    g_signal_connect(view, "load-changed", G_CALLBACK(OnLoadChanged), this);
    g_signal_connect(view, "load-failed", G_CALLBACK(OnLoadFailed), this);
    g_signal_connect(view, "notify::uri", G_CALLBACK(OnUrlChanged), this);
    g_signal_connect(view, "decide-policy", G_CALLBACK(OnDecidePolicy), this);
    g_signal_connect(view, "context-menu", G_CALLBACK(+[] { return gboolean(true); }), nullptr);  // disables it
    g_signal_connect(view, "create", G_CALLBACK(OnCreate), this);
    g_signal_connect(view, "close", G_CALLBACK(OnClose), this);
    g_signal_connect(view, "web-process-terminated", G_CALLBACK(OnProcessTerminated), this);
    return view;
  }

  // Input and resizing go to this view, but Load, LoadHtml and Reload act on _view even while a
  // popup covers it.
  WebKitWebView* VisibleView() const { return _popupView ? _popupView : _view; }

  // The window has room for one child, so the previous view must be removed before this call.
  // Adding the view makes the window an owner of it.
  void Show(WebKitWebView* view) {
    ResizeView(view);
    gtk_container_add(GTK_CONTAINER(_window), GTK_WIDGET(view));
    gtk_widget_show_all(_window);
    gtk_widget_grab_focus(GTK_WIDGET(view));
  }

  void ResizeView(WebKitWebView* view) const {
    gtk_widget_set_size_request(GTK_WIDGET(view), _width, _height);
    // The zoom turns CSS pixels into real ones: at a scale of 2, a view 800 pixels wide shows 400
    // CSS pixels.
    webkit_web_view_set_zoom_level(view, _scale);
  }

  // Accepts https URLs on the allowed hosts, and "about:" URLs, which LoadHtml needs because its
  // text loads as about:blank.
  bool IsAllowed(const std::string& url) const {
    std::string host = HostOf(url);
    auto matchesHost = [&](const std::string& pattern) {
      // Keeps the dot of the pattern: "*.example.com" matches "a.example.com", but neither
      // "example.com" nor "myexample.com".
      return pattern.starts_with("*.") ? host.ends_with(pattern.substr(1)) : host == pattern;
    };
    return url.starts_with("about:") ||
           (url.starts_with("https://") && std::ranges::any_of(_settings.allowedHosts, matchesHost));
  }

  // The caller must free the event with gdk_event_free, which also drops the reference to the
  // window taken here.
  GdkEvent* MakeEvent(GdkEventType type) const {
    GdkEvent* event = gdk_event_new(type);
    event->any.window = GDK_WINDOW(g_object_ref(gtk_widget_get_window(GTK_WIDGET(VisibleView()))));
    event->any.send_event = true;
    GdkSeat* seat = gdk_display_get_default_seat(gdk_display_get_default());
    bool isKey = type == GDK_KEY_PRESS || type == GDK_KEY_RELEASE;
    gdk_event_set_device(event, isKey ? gdk_seat_get_keyboard(seat) : gdk_seat_get_pointer(seat));
    return event;
  }

  /// Simulates a key press. Sets both the hardware keycode, which identifies shortcuts, and the keyval, which
  /// identifies letters.
  void TypeKey(guint keyval, int modifiers) const {
    GdkKeymapKey* keys = nullptr;
    int count = 0;
    gdk_keymap_get_entries_for_keyval(gdk_keymap_get_for_display(gdk_display_get_default()), keyval, &keys, &count);
    // The first key that produces the keyval is used. A character that the keyboard layout lacks,
    // such as an emoji, gets keycode 0 and is identified by its keyval alone.
    guint16 keycode = count > 0 ? static_cast<guint16>(keys[0].keycode) : 0;
    g_free(keys);
    for (GdkEventType type : {GDK_KEY_PRESS, GDK_KEY_RELEASE}) {
      GdkEvent* event = MakeEvent(type);
      event->key.keyval = keyval;
      event->key.hardware_keycode = keycode;
      event->key.state = modifiers;
      gtk_widget_event(GTK_WIDGET(VisibleView()), event);
      gdk_event_free(event);
    }
  }

  void AddEvent(Event event) { _events.push_back(std::move(event)); }

  static gboolean OnDamage(WebKitPage* page) {
    // Several changes between two calls of TakePixels lead to a single copy.
    page->_isDamaged = true;
    return false;
  }

  // Both views report here. WebKit also signals the end of a load after a failure, so _hasFailed
  // keeps Finished from being queued twice.
  static void OnLoadChanged(WebKitWebView* view, WebKitLoadEvent change, WebKitPage* page) {
    std::string url = StringOrEmpty(webkit_web_view_get_uri(view));
    if (change == WEBKIT_LOAD_STARTED) {
      page->_hasFailed = false;
      page->AddEvent({Event::Kind::Started, url});
    } else if (change == WEBKIT_LOAD_FINISHED && !page->_hasFailed) {
      page->AddEvent({Event::Kind::Finished, url, StatusOf(view)});
    }
  }

  /// Returns 200 for pages from LoadHtml, which have no status.
  static int StatusOf(WebKitWebView* view) {
    WebKitWebResource* resource = webkit_web_view_get_main_resource(view);
    WebKitURIResponse* response = resource ? webkit_web_resource_get_response(resource) : nullptr;
    int status = response ? static_cast<int>(webkit_uri_response_get_status_code(response)) : 0;
    return status ? status : 200;
  }

  /// Does not report a load that was interrupted by a new one. If it did, the client could retry the old load, which
  /// would interrupt the new one.
  static gboolean OnLoadFailed(WebKitWebView* view, WebKitLoadEvent, const char*, GError* error, WebKitPage* page) {
    // Is set for interrupted loads as well, or the end signal that follows would report them as
    // Finished.
    page->_hasFailed = true;
    if (!g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED)) {
      // Leaves the status at 0, which tells a failed load from one that StatusOf turns into 200.
      page->AddEvent({Event::Kind::Finished, StringOrEmpty(webkit_web_view_get_uri(view))});
    }
    return true;  // or WebKit would show an error page
  }

  static void OnUrlChanged(WebKitWebView* view, GParamSpec*, WebKitPage* page) {
    page->AddEvent({Event::Kind::Moved, StringOrEmpty(webkit_web_view_get_uri(view))});
  }

  // Returning false leaves the decision to WebKit, which goes ahead; returning true means that it
  // was made here. URLs that are neither app links nor allowed are dropped without an event. New
  // windows pass through the same check.
  static gboolean OnDecidePolicy(WebKitWebView*, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type,
                                 WebKitPage* page) {
    // Must return before the cast below, because a response decision is not a navigation decision.
    if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) {
      return false;
    }
    auto* navigation = WEBKIT_NAVIGATION_POLICY_DECISION(decision);
    std::string url = StringOrEmpty(webkit_uri_request_get_uri(
        webkit_navigation_action_get_request(webkit_navigation_policy_decision_get_navigation_action(navigation))));
    // The colon makes the whole scheme match, so "app" does not catch a URL that starts with
    // "apple:".
    if (url.starts_with(page->_settings.appScheme + ":")) {
      page->AddEvent({Event::Kind::OpenedAppLink, url});
    } else if (page->IsAllowed(url)) {
      return false;
    }
    webkit_policy_decision_ignore(decision);
    return true;
  }

  /// Called when the page opens a window. Shows the window in place of the page until it is closed.
  static GtkWidget* OnCreate(WebKitWebView* view, WebKitNavigationAction*, WebKitPage* page) {
    if (page->_popupView) {
      return nullptr;  // refuses a second window
    }
    page->_popupView = page->MakeView(view);
    g_object_ref(view);  // or removing it from the window would destroy it
    gtk_container_remove(GTK_CONTAINER(page->_window), GTK_WIDGET(view));
    page->Show(page->_popupView);
    return GTK_WIDGET(page->_popupView);
  }

  static void OnClose(WebKitWebView* view, WebKitPage* page) {
    if (view == page->_view) {
      // Only reports it. The view stays until the owner destroys the page.
      page->AddEvent({Event::Kind::Closed});
      return;
    }
    gtk_container_remove(GTK_CONTAINER(page->_window), GTK_WIDGET(view));
    // Directs input to _view again and lets OnCreate accept another window.
    page->_popupView = nullptr;
    page->Show(page->_view);
    g_object_unref(page->_view);  // the window owns it again
    page->AddEvent({Event::Kind::ClosedChildWindow});
  }

  // Also applies to a popup, which shares the process of _view, so a crash ends both.
  static void OnProcessTerminated(WebKitWebView*, WebKitWebProcessTerminationReason, WebKitPage* page) {
    page->AddEvent({Event::Kind::Closed});
  }

  // A copy, because the signal handlers need it long after the constructor has returned.
  const Settings _settings;
  WebKitWebContext* _context = nullptr;
  GtkWidget* _window = nullptr;
  WebKitWebView* _view = nullptr;
  WebKitWebView* _popupView = nullptr;  // a window opened by the page, which is shown in place of _view
  // Starts at 1 x 1, so that views and pixel buffers have a valid size before the first Resize.
  int _width = 1;
  int _height = 1;
  float _scale = 1;
  bool _isDamaged = false;
  bool _hasFailed = false;
  std::vector<std::uint8_t> _pixels;
  std::vector<Event> _events;
};

}  // namespace

}  // namespace device

// C linkage keeps the name as dlsym looks it up. The signature must match the cast in
// WebPage::Open, which nothing checks. The caller owns the returned page.
extern "C" device::WebPage* OpenWebPage(const device::WebPage::Settings& settings) {
  return new device::WebKitPage(settings);
}
