/*
 * Reads clips and answers what they show and which events fall due as they play. Keys given as
 * text become four parallel curves, and Clip::OnRead then settles a name and a length above 0, on
 * which the divisions in TimeWithin and CollectEvents rely. Both of these take a played time that
 * may run past the end or below 0, and bring it into the clip by the given wrap, which need not be
 * the clip's own.
 */
#include "engine/motion/clip.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>

#include "engine/templates/settings.h"

namespace vorn {
namespace {

std::vector<float> NumbersOfKey(std::string_view text) {
  std::vector<float> numbers;
  // A letter or "#" in front means a colour, which always gives four numbers. The cast is needed
  // because isalpha is undefined for negative chars.
  if (text.starts_with('#') || (!text.empty() && std::isalpha(static_cast<uint8_t>(text[0])))) {
    const auto [r, g, b, a] = Parsed<Color>(text);
    return {r, g, b, a};
  }
  for (const std::string_view word : Words(text)) numbers.push_back(Parsed<float>(word));
  if (numbers.empty() || numbers.size() > 4) throw Mistake("a key has one to four numbers");
  return numbers;
}

}  // namespace

Vector4 ClipKeys::At(float time) const {
  const float first = curves[0].At(time);
  if (width == 1) return {first, first, first, first};
  return {first, curves[1].At(time), curves[2].At(time), width > 3 ? curves[3].At(time) : 0};
}

void ParseSetting(std::string_view text, ClipKeys& keys) {
  const bool smooth = TakeWord(text, "smooth");
  std::array<std::vector<Curve::Key>, 4> parts;
  for (const std::string& key : SplitByComma(text)) {
    const size_t colon = key.find(':');
    if (colon == key.npos) throw Mistake("a key is written as \"time: value\"");
    const float time = Parsed<float>(key.substr(0, colon));
    std::vector<float> numbers = NumbersOfKey(Trim(std::string_view(key).substr(colon + 1)));
    keys.width = std::max(keys.width, static_cast<int>(numbers.size()));
    // Every key fills all four curves: "2" becomes 2 2 2 2, but "3 5" becomes 3 5 0 0. Keys of
    // different widths can therefore be mixed, and the widest sets the width.
    numbers.resize(4, numbers.size() == 1 ? numbers[0] : 0);
    for (size_t i = 0; i < 4; ++i) parts[i].push_back({time, numbers[i]});
  }
  for (size_t i = 0; i < 4; ++i) keys.curves[i] = CurveThrough(std::move(parts[i]), smooth);
}

void ClipTrack::Declare(Settings& settings) {
  settings.Add("path", path);
  settings.Require("property", property);
  settings.Require("keys", keys);
}

void ClipEvent::Declare(Settings& settings) {
  settings.Add("time", time);
  settings.Require("action", action);
  settings.Add("argument", argument);
}

void Clip::Declare(Settings& settings) {
  settings.Add("name", name);
  settings.Add("length", length);
  settings.Add("wrap", wrap);
  settings.Add("track", tracks);
  settings.Add("event", events);
}

void Clip::OnRead(Reading& /*reading*/) {
  if (name.empty()) name = Name().substr(Name().rfind('/') + 1);
  if (length > 0) return;
  // The first curve is enough, since each key puts a point into all four.
  for (const ClipTrack& track : tracks) length = std::max(length, track.keys.curves[0].EndTime());
  for (const ClipEvent& event : events) length = std::max(length, event.time);
  if (length <= 0) length = 1;  // a still pose
}

float Clip::TimeWithin(double playedSeconds, ClipWrap way) const {
  // Rounding down also wraps times below 0: with a length of 2, 5 gives 1 and -0.5 gives 1.5. It
  // is done in double, before the cast, so that long play stays exact.
  if (way == ClipWrap::kLoop) playedSeconds -= std::floor(playedSeconds / length) * length;
  return std::clamp(static_cast<float>(playedSeconds), 0.0f, length);
}

void Clip::CollectEvents(double from, double to, ClipWrap way, std::vector<ClipEvent>& due) const {
  if (events.empty()) return;
  const bool loops = way == ClipWrap::kLoop, forwards = to > from;
  if (!loops) {
    from = std::clamp<double>(from, 0, length);
    to = std::clamp<double>(to, 0, length);
  }
  // A clip that rests at its end is clamped to the same time twice and stops here, so its last
  // event isn't sent again each frame.
  if (from == to) return;
  // The exact comparison works because the clamp above yields this very bound.
  const bool ends = !loops && to == (forwards ? length : 0);
  std::multimap<double, const ClipEvent*> byDistance;
  for (const ClipEvent& event : events) {
    double ahead = forwards ? event.time - from : from - event.time;
    // Brings the distance to the event's next occurrence into one lap. From 0.8 to 1.2 in a clip
    // of length 1, an event at 0.1 has -0.7, which becomes 0.3; that is below 0.4, so it is due,
    // after one at 0.9 with 0.1.
    if (loops) ahead -= std::floor(ahead / length) * length;
    if (ahead >= 0 && (ahead < std::fabs(to - from) || ends)) byDistance.emplace(ahead, &event);
  }
  for (const auto& [ahead, event] : byDistance) due.push_back(*event);
}

REGISTER_ASSET(Clip, "clip");

}  // namespace vorn
