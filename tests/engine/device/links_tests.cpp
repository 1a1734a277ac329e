/*
 * Follows one listener through its life: links find nobody while there is no usable runtime folder
 * or no `Links` in a scope, arrive in order at its `Opened` event while the scope lives, and find
 * nobody again after the scope is reset.
 */
#include <gtest/gtest.h>

#include "engine/core/scope.h"
#include "engine/device/links.h"
#include "temporary_folder.h"

namespace device {

namespace {

TEST(Links, ReachTheClientsThatRun) {
  setenv("XDG_RUNTIME_DIR", "/dev/null", 1);
  EXPECT_FALSE(Links::Send("quarn://nowhere")) << "where no folder can be made for them";
  TemporaryFolder folder;
  setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);
  EXPECT_FALSE(Links::Send("quarn://early"));
  core::Loop loop;
  auto scope = core::Scope::Create("test", [](core::Scope& test) { test.Singleton<Links>(); });
  std::string heard;
  scope->Get<Links>().Opened.Add(&scope->Get<Links>(), [&](const std::string& link) { heard += link + "\n"; });
  EXPECT_EQ(Links::Send(""), 1) << "who only asks how many there are disturbs nobody";
  // If the empty link were passed on, this step would deliver it and add a bare line break to
  // `heard`, which the comparison below would catch.
  loop.Step();
  EXPECT_TRUE(Links::Send("quarn://one?a=1"));
  EXPECT_TRUE(Links::Send("quarn://two"));
  loop.Step();
  EXPECT_EQ(heard, "quarn://one?a=1\nquarn://two\n");
  scope.reset();
  EXPECT_FALSE(Links::Send("quarn://late"));
}

}  // namespace

}  // namespace device
