/*
 * Follows links from Send to the Opened event of a client in the same process, before, during and
 * after the client's life.
 */
#include <gtest/gtest.h>

#include "engine/core/scope.h"
#include "engine/device/deep_links.h"
#include "temporary_folder.h"

namespace device {

namespace {

TEST(DeepLinks, ReachRunningClients) {
  // /dev/null is no folder, so nothing can be created below it.
  setenv("XDG_RUNTIME_DIR", "/dev/null", 1);
  EXPECT_FALSE(DeepLinks::Send("quarn://nowhere")) << "the folder for the sockets can't be created";
  TemporaryFolder folder;
  setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);
  EXPECT_FALSE(DeepLinks::Send("quarn://early"));
  core::Loop loop;
  auto scope = core::Scope::Create("test", [](core::Scope& test) { test.Singleton<DeepLinks>(); });
  std::string openedLinks;
  scope->Get<DeepLinks>().Opened.Add(&scope->Get<DeepLinks>(),
                                     [&](const std::string& link) { openedLinks += link + "\n"; });
  EXPECT_EQ(DeepLinks::Send(""), 1) << "an empty link must only count the running clients";
  // Handles the empty link before the real ones. If it were passed on, openedLinks would start
  // with a blank line.
  loop.Step();
  EXPECT_TRUE(DeepLinks::Send("quarn://one?a=1"));
  EXPECT_TRUE(DeepLinks::Send("quarn://two"));
  // Links wait until the loop steps, and must then arrive in the order of sending.
  loop.Step();
  EXPECT_EQ(openedLinks, "quarn://one?a=1\nquarn://two\n");
  scope.reset();
  EXPECT_FALSE(DeepLinks::Send("quarn://late"));
}

}  // namespace

}  // namespace device
