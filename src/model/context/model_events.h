// What the player's rules tell the program around them, without waiting for an answer. News of one
// profile's own parts are events of those parts.
#pragma once

#include <map>
#include <string>

#include "foundation/collections/event.h"
#include "records/forward.h"

namespace vorn {

struct ContestAnnouncement;

struct ModelEvents {
  // ---- The context has changed ----
  Event<> configChanged;
  Event<> liveConfigChanged;
  Event<> clientContextChanged;
  Event<> fakeBattleTimeSet;
  Event<> profileFilled;  // anybody's
  // The user's profile was filled from this record, which also holds settings of the device.
  Event<const model::PlayerTO&> userFilled;

  // ---- For outside services ----
  Event<const std::string&, const std::map<std::string, std::string>&> analytics;
  // An app event for the social network.
  Event<const std::string&, const std::map<std::string, std::string>&> socialAnalytics;
  Event<const config::QuestTemplate&> achievementEarned;
  Event<> remindersChanged;

  // ---- For what is seen and heard ----
  Event<const std::string&> sound;
  Event<const std::string&> voice;         // a sound event that is speech
  Event<const std::string&> soundStop;     // ends what that sound event began
  Event<> factionSoundsWanted;             // the user has picked a faction
  Event<const std::string&> bundleWanted;  // an asset bundle that will soon be shown
  Event<const ContestAnnouncement&> contestAnnounced;
};

}  // namespace vorn
