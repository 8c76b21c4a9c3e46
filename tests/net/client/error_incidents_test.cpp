#include "net/client/error_incidents.h"

#include <gtest/gtest.h>

#include "config/language/translator.h"
#include "config/language/written_texts.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

TEST(ErrorIncidents, TheFirstStopsTheSessionAtOnceAndRestartsAtTheEndOfTheFrame) {
  TestClient client;
  ErrorIncidents& errors = client.process.errors;
  errors.reasonsToPreventRestartOnErrors.clear();
  int restarts = 0;
  const Subscription restart = errors.restartDue.Subscribe([&] {
    ++restarts;
    client.Restart();
  });
  const RoutineHandle running = client.Online().routines.Start(Until([] { return false; }));

  errors.Throw({.errorCode = 31, .debugMessage = "first"});
  errors.Throw({.errorCode = 32, .debugMessage = "second"});
  EXPECT_FALSE(running.IsRunning());
  EXPECT_EQ(restarts, 0);
  client.RunFrames(3);

  EXPECT_EQ(restarts, 1);
  EXPECT_TRUE(client.Logged("Error incident:  [errorCode= 31, DebugMessage= first]"));
  EXPECT_FALSE(client.Logged("second"));
  EXPECT_EQ(errors.Pop()->errorCode, 31);
  EXPECT_EQ(client.LogIn(), Login::Outcome::Loaded);
}

TEST(ErrorIncidents, WhatTheDialogSays) {
  const Translator translator(WrittenTexts({{"error-12", "Fault [code]"}}));
  const CapturedLog log;
  EXPECT_EQ((ErrorIncident{31, "No assets"}.DialogText()), "No assets\n(31)");
  EXPECT_EQ(ErrorIncident{12}.DialogText(), "Fault 12\n(12)");
  EXPECT_EQ(ErrorIncident{13}.DialogText(), "Something went wrong...\n(13)");
  EXPECT_EQ(ErrorIncident{}.DialogText(), "Something went wrong...");
  EXPECT_EQ(ErrorIncident{}.ButtonText(), "Continue");
  for (const std::string& line : log.Lines()) EXPECT_EQ(line.find("error-13"), std::string::npos);
}

}  // namespace
}  // namespace vorn
