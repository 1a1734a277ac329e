#include <boost/asio/ip/tcp.hpp>
#include <regex>

#include "engine/core/file.h"
#include "service_test.h"

namespace service {

namespace {

/// Browsers need a real server. It has the same port as the other one, because the links to the pages contain that.
class PagesTest : public ServiceTest {
 protected:
  PagesTest() { StartServer(_browserServer.Port()); }

  /// Fetches a page such as http://localhost:45123/legal without TLS, because browsers do not trust the service.
  static std::string Browse(const std::string& url) {
    std::size_t port = url.rfind(':') + 1;
    std::size_t path = url.find('/', port);
    boost::asio::ip::tcp::iostream site("localhost", url.substr(port, path - port));
    site << "GET " << url.substr(path) << " HTTP/1.1\r\n\r\n" << std::flush;
    return {std::istreambuf_iterator<char>(site), {}};
  }

 private:
  net::Server _browserServer{MakeRoutes(folder / "browser", false)};
};

/// Each paragraph exists in all languages, and calls the buttons what the client calls them.
TEST_F(PagesTest, ExplainTheRulesInAllLanguages) {
  std::string terms = core::ReadFile("assets/terms/terms.csv").value();
  std::ranges::replace(terms, '\n', ',');  // so that each term ends with a comma, whatever its language
  const std::regex text(R"rx(<(\w+)[^>]* lang="(\w+)">(.*)</\1>)rx");
  const std::regex button(R"rx(button">([^<]+))rx");
  for (const char* name : {"Quarn", "Domino"}) {
    game = name;
    auto config = Get<data::AppConfig>("GET /api/v1/clientConfigs/app");
    std::string page = Browse(config.LegalDocuments.at(0).second.SettingsRulesLink);
    EXPECT_NE(page.find("<title>" + game), page.npos) << page;

    const std::regex picture(R"rx((?:href|src)="(/[^"#]+))rx");
    for (std::sregex_iterator found(page.begin(), page.end(), picture), end; found != end; ++found) {
      EXPECT_NE(Browse("http" + server->Url(found->str(1)).substr(5)).find("image/svg+xml"), page.npos)
          << found->str(1);
    }

    const std::string languages[] = {"en", "ru", "uk"};
    std::vector<std::string> buttons[3];
    int count = 0;
    for (std::sregex_iterator found(page.begin(), page.end(), text), end; found != end; ++found, ++count) {
      EXPECT_EQ(found->str(2), languages[count % 3]) << found->str();
      std::string words = found->str(3);
      for (std::sregex_iterator word(words.begin(), words.end(), button); word != end; ++word) {
        buttons[count % 3].push_back(word->str(1));
      }
    }
    EXPECT_GT(count, 50);
    ASSERT_TRUE(buttons[0].size() == buttons[1].size() && buttons[0].size() == buttons[2].size());
    for (std::size_t i = 0; i < buttons[0].size(); ++i) {
      std::string term = "," + buttons[0][i] + "," + buttons[1][i] + "," + buttons[2][i] + ",";
      EXPECT_NE(terms.find(term), terms.npos) << term;
    }
  }
}

TEST_F(PagesTest, SupportAndTermsAreInAllLanguages) {
  for (const auto& [language, documents] : Get<data::AppConfig>("GET /api/v1/clientConfigs/app").LegalDocuments) {
    for (const std::string& link : {documents.SupportLink, documents.SettingsTermsOfUseLink}) {
      EXPECT_NE(link.find("language=" + language), link.npos) << link;
      std::string page = Browse(link);
      EXPECT_NE(page.find("lang=\"" + language), page.npos) << page;
    }
  }
}

}  // namespace

}  // namespace service
