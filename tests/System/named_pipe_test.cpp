#include "System/named_pipe.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace {

TEST(NamedPipeTest, CarriesMessagesBothWays) {
  const std::string name = "test-" + std::to_string(getpid());
  const std::atomic<bool> stop{false};
  sys::NamedPipeEndpoint server(true), client(false), other(true);
  EXPECT_FALSE(client.Open(name));
  ASSERT_TRUE(server.Open(name));
  ASSERT_TRUE(client.Open(name));
  EXPECT_FALSE(other.Open(name)) << "the name is taken";
  ASSERT_TRUE(server.Connect(stop));

  EXPECT_EQ(server.Read(), "");
  EXPECT_TRUE(client.Write("one"));
  EXPECT_TRUE(client.Write("two"));
  EXPECT_EQ(server.Read(), "one");
  EXPECT_EQ(server.Read(), "two");
  EXPECT_TRUE(server.Write("three"));
  EXPECT_EQ(client.Read(), "three");
  const std::string large(70000, 'x');
  EXPECT_TRUE(server.Write(large));
  EXPECT_TRUE(client.Read() == large);
  EXPECT_FALSE(other.Connect(stop)) << "it isn't open";
  client.Close();
  EXPECT_EQ(server.Read(), std::nullopt);
  EXPECT_FALSE(server.Write("four"));
}

TEST(NamedPipeTest, StopsWaiting) {
  sys::NamedPipeEndpoint server(true);
  ASSERT_TRUE(server.Open("test-stop-" + std::to_string(getpid())));
  EXPECT_FALSE(server.Connect(std::atomic<bool>{true}));
}

}  // namespace
