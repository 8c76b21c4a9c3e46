/*
 * Checks a registry that makes objects from keys and finds the key of an object by its class, with
 * lookups that fail on either side.
 */
#include "foundation/collections/class_registry.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

struct Message {
  virtual ~Message() = default;
};
struct Greeting : Message {};
struct LongGreeting : Greeting {};

TEST(ClassRegistry, MapsKeysAndClassesBothWays) {
  CapturedLog log;
  ClassRegistry<int, Message> registry;
  registry.Register<Greeting>(1);
  EXPECT_EQ(registry.GetKey(*registry.Create(1)), 1);
  // The exact class counts, so being derived from Greeting is not enough.
  EXPECT_EQ(registry.GetKey(LongGreeting()), std::nullopt);

  registry.Register<LongGreeting>(1);
  EXPECT_NE(dynamic_cast<LongGreeting*>(registry.Create(1).get()), nullptr);
  // Registering key 1 again changes what Create makes, but Greeting still leads to 1.
  EXPECT_EQ(registry.GetKey(Greeting()), 1);

  EXPECT_EQ(registry.Create(2), nullptr);
  EXPECT_EQ(log.Lines(),
            (std::vector<std::string>{"Warn comms: Failed to find class mapping for  2"}));
}

}  // namespace
}  // namespace vorn
