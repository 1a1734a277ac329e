/*
 * Fills a scope with what the clock screen needs: the user interface, fonts, pictures, an HTTP
 * client and the address of the service. The fonts and pictures go into the draw::Fonts object of
 * the scope, which is requested only after the user interface is installed.
 */
#include "install_client.h"

#include "clock_screen.h"
#include "engine/core/file.h"
#include "engine/scene/renewal.h"
#include "ui/widgets/install_widgets.h"

namespace client {

namespace {

void AddFonts(draw::Fonts& fonts) {
  const std::string folder = "/usr/share/fonts/truetype/";
  // The same typeface in three weights; the number after each path is the weight.
  fonts.Add({{folder + "manrope/Manrope-SemiBold.ttf", 600},
             {folder + "manrope/Manrope-Bold.ttf", 700},
             {folder + "manrope/Manrope-ExtraBold.ttf", 800}});
  fonts.Add({{folder + "noto/NotoSansSymbols2-Regular.ttf", 600}});
  fonts.Add({{folder + "noto/NotoColorEmoji.ttf", 400}});
}

/// Lets templates and texts show the pictures of a folder by their names.
void AddPictures(draw::Fonts& fonts, const std::filesystem::path& folder) {
  // The transparent comparison lets the lookup below use a string_view without creating a string.
  std::map<std::string, std::shared_ptr<const draw::Picture>, std::less<>> pictures;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    // The key is the file name without its extension, so tiles.png is found as "tiles". If two
    // files differ only in their extension, the one that is listed later wins.
    pictures[file.path().stem()] = draw::Picture::Load(file.path());
  }
  // The function owns the pictures, and returns null for an unknown name.
  fonts.FindPicture = [pictures = std::move(pictures)](std::string_view name) {
    auto found = pictures.find(name);
    return found == pictures.end() ? nullptr : found->second;
  };
}

}  // namespace

void InstallClient(Scope& scope, const Options& options) {
  InstallUi(scope, "assets");
  AddFonts(scope.Get<draw::Fonts>());
  AddPictures(scope.Get<draw::Fonts>(), "made/pictures");
  InstallWidgets(scope);
  if (!options.certificate.empty()) {  // with a service on this machine
    scope.Singleton<Renewal>();
  }
  scope.Singleton<net::HttpClient>(
      net::HttpSettings{.trusted = {.host = "localhost", .certificate = ReadFile(options.certificate).value_or("")}});
  scope.Singleton<ServiceAddress>(options.service);
  RegisterView<ClockScreen>(scope, "Screens/ClockScreen");
}

}  // namespace client
