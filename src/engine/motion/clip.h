// An animation: how properties of an object and those below it change over time.
//
//   <clip wrap="loop">
//     <track path="body/leg" property="rotation" keys="smooth 0: -30 0 0, 0.4: 30 0 0"/>
//     <track path="lamp" property="material._Color" keys="0: gold, 0.8: bad"/>
//     <event time="0.4" action="Step" argument="left"/>
//   </clip>
//
// A property is position, offset (from the position that the object had), rotation [degrees],
// scale, active (0 or 1), "material.NAME", or a component's setting that is a number, a vector or a
// colour: "alpha", "Label.color". A track whose object or property isn't there does nothing, so
// models can share clips.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/math/curve.h"
#include "foundation/math/vector4.h"

namespace vorn {

// What comes after the end: nothing, the start again, or the last pose for ever.
enum class ClipWrap { kOnce, kLoop, kClamp };
constexpr std::string_view NamesOf(ClipWrap) {
  return "once loop clamp";
}

// "time: value, ...", a value being a colour or up to four numbers; one number stands for all.
struct ClipKeys {
  Vector4 At(float time) const;

  std::array<Curve, 4> curves;
  int width = 1;  // the most numbers that a key has
};
void ParseSetting(std::string_view text, ClipKeys& keys);

struct ClipTrack {
  void Declare(Settings& settings);

  std::string path;  // empty for the animated object itself
  std::string property;
  ClipKeys keys;
};

// Is sent as a message to the animated object.
struct ClipEvent {
  void Declare(Settings& settings);

  float time = 0;  // [s]
  std::string action;
  std::string argument;
};

class Clip : public Asset {
 public:
  std::string name;  // for players; left out, the last part of the asset's
  float length = 0;  // [s] left out, the time of its last key or event
  ClipWrap wrap = ClipWrap::kOnce;
  std::vector<ClipTrack> tracks;
  std::vector<ClipEvent> events;

  // The time within the clip that is shown after playing for so long.
  float TimeWithin(double playedSeconds, ClipWrap way) const;

  // Appends the events from one played time up to another, forwards or backwards, in that order.
  // The start counts, the end only where the clip ends. However many laps: each event once.
  void CollectEvents(double from, double to, ClipWrap way, std::vector<ClipEvent>& due) const;

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;
};

}  // namespace vorn
