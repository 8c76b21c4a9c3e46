/*
 * Ties the fields of a bank's records to the names they go by in its file; what goes through Add
 * may be left out and keeps its default.
 */
#include "engine/audio/sound_bank.h"

#include "engine/templates/settings.h"

namespace vorn {

void SoundGroup::Declare(Settings& settings) {
  settings.Require("name", name);
  settings.Add("within", within);
  settings.Add("volume", volume);
  settings.Add("duckedBy", duckedBy);
  settings.Add("duckedTo", duckedTo);
}

void SoundPreset::Declare(Settings& settings) {
  settings.Require("name", name);
  settings.Require("group", group);
  // Required, as the default of 1 would leave the group as it is.
  settings.Require("volume", volume);
}

void SoundEvent::Declare(Settings& settings) {
  settings.Require("name", name);
  // Optional, since a switch has none of its own and takes those of the option whose "of" names
  // it.
  settings.Add("clip", clips);
  settings.Add("group", group);
  settings.Add("volume", volume);
  settings.Add("loop", loop);
  settings.Add("fadeSeconds", fadeSeconds);
  settings.Add("voices", voices);
  settings.Add("range", range);
}

void SoundOption::Declare(Settings& settings) {
  settings.Require("of", of);
  settings.Require("name", name);
  settings.Require("clip", clips);
}

void SoundBank::Declare(Settings& settings) {
  settings.Add("group", groups);
  settings.Add("preset", presets);
  settings.Add("event", events);
  settings.Add("option", options);
}

REGISTER_ASSET(SoundBank, "sounds");

}  // namespace vorn
