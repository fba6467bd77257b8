/*
 * Checks that Open_Link refuses malformed addresses and other schemes, and hands an accepted one
 * to the device unchanged, whatever the case of its scheme. The record of opened links is shared,
 * so it is emptied first.
 */
#include "core/links.h"

#include <gtest/gtest.h>

#include "platform/stand_ins.h"

namespace QV {
namespace {

TEST(Links, OnlyHarmlessSchemesOpen) {
  auto& opened = platform::StandIns::Get().device.opened;
  opened.clear();
  for (const char* url : {"file:///etc/passwd", "javascript:alert(1)", "https", "", "xhttps://a", "https://a b"})
    EXPECT_FALSE(Open_Link(url)) << url;
  EXPECT_TRUE(Open_Link("HTTPS://tarnwick.example"));
  EXPECT_EQ(opened, std::vector<std::string>{"HTTPS://tarnwick.example"});
}

}  // namespace
}  // namespace QV
