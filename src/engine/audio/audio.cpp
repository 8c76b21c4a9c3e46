/*
 * Plays the events of sound banks on a fixed set of voices, one for each channel of the device.
 * Play chooses the clip and the channel and fills in the voice; from then on Advance moves its
 * fade, place and volume in each sound phase, tells the device and frees the voice at its end.
 * Stop and RemoveBank also end voices through Advance, with zero seconds, so that nothing else
 * moves on. Without a device the voices are timed and counted just the same.
 */
#include "engine/audio/audio.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/tweens/tween.h"
#include "foundation/collections/lists.h"

namespace vorn {

bool Audio::Voice::Is(std::string_view name, const SceneObject* object) const {
  // A voice that is fading out no longer counts as the event, so it neither makes IsActive true
  // nor takes up one of the event's voices. Null stands for any object.
  return !stopping && event.name == name && (!object || on == object);
}

Audio::Audio()
    : onFrame_(
          Scene::Current().phases.sound.Subscribe([this] { Advance(TweenDeltaSeconds(true)); })),
      onPause_(Scene::Current().pauseChanged.Subscribe([this](bool paused) {
        if (device_) device_->SetPaused(paused);
      })) {}

void Audio::SetDevice(std::unique_ptr<SoundDevice> device) {
  device_ = std::move(device);
  // The new device plays none of the old sounds, so no voice may go on as if it did.
  voices_ = {};
}

// ---- Banks ----

void Audio::AddBank(const SoundBank& bank) {
  // A bank that is added again moves to the front instead of being listed twice. Its voices end on
  // the way, as it is out of the list for a moment.
  RemoveBank(bank);
  banks_.insert(banks_.begin(), &bank);
}

void Audio::RemoveBank(const SoundBank& bank) {
  std::erase_if(banks_, [&](const auto& other) { return !other || other == &bank; });
  // Ends the voices that use the bank right away and without a fade, as their clips may go with
  // it.
  Advance(0);
}

template <class T, class Matches>
Audio::InBank<T> Audio::FindInBanks(std::vector<T> SoundBank::*list, Matches matches) const {
  for (const SoundBank* bank : banks_) {
    // The bank added last is asked first, so its entries replace those of the same name in older
    // ones.
    if (const T* entry = bank ? Find(bank->*list, matches) : nullptr) return {bank, entry};
  }
  return {};
}

Audio::InBank<SoundOption> Audio::FindOption(std::string_view event,
                                             std::string_view option) const {
  return FindInBanks(&SoundBank::options, [&](const SoundOption& other) {
    return other.of == event && other.name == option;
  });
}

// ---- Events ----

bool Audio::Play(std::string_view name, const SceneObject* on) {
  const auto [bank, event] =
      FindInBanks(&SoundBank::events, [&](const SoundEvent& other) { return other.name == name; });
  if (!event) return false;
  InBank<Clips> clips{bank, &event->clips};
  if (const auto set = switches_.find(name); set != switches_.end()) {
    // The option changes only the clips; volume, fade and the rest stay the event's. It may lie in
    // another bank than the event, which is why a voice notes both. If no bank has the option any
    // more, the event's own clips are used.
    const auto option = FindOption(name, set->second);
    if (option.entry) clips = {option.bank, &option.entry->clips};
  }
  const auto* clip = Scene::Current().chance.PickOne(*clips.entry);
  if (!clip || !*clip) return false;

  const int channel = ChannelFor(*event);
  // Replaces whatever voice the channel had, without a fade.
  Voice& voice = voices_[channel].emplace(Voice{*event, bank, clips.bank, on});
  if (on) voice.position = on->Position();
  voice.number = ++started_;
  voice.secondsLeft = (*clip)->Seconds();
  voice.fade = event->fadeSeconds > 0 ? 0 : 1;
  // Starts at the volume that holds now, so that only later changes glide.
  voice.mixed = VolumeOf(event->group);
  if (device_) device_->Start(channel, (*clip)->Samples(), event->loop, LoudnessOf(voice));
  return true;
}

// The event's oldest if it has all its voices; else a free one; else the oldest that is no loop.
int Audio::ChannelFor(const SoundEvent& event) const {
  const auto isOwn = [&](const auto& voice) { return voice && voice->Is(event.name, nullptr); };
  const bool isFull = std::ranges::count_if(voices_, isOwn) >= event.voices;
  const auto worth = [&](const std::optional<Voice>& voice) {
    // Tuples are compared from the left and the least wins, with false before true. If the event
    // may have 2 voices and has numbers 5 and 9, all others begin with true and 5 is replaced. If
    // it isn't full, a free channel (false, false, 0) beats a single sound (false, false, 7),
    // which beats even an older loop (false, true, 3). A loop is taken only if there is nothing
    // else.
    return std::tuple(isFull && !isOwn(voice), voice && voice->event.loop,
                      voice ? voice->number : 0);
  };
  return static_cast<int>(std::ranges::min_element(voices_, {}, worth) - voices_.begin());
}

void Audio::Stop(std::string_view event, const SceneObject* on) {
  for (auto& voice : voices_) {
    if (voice && voice->Is(event, on)) voice->stopping = true;
  }
  // An event without a fade ends in this call; one with a fade only begins to die away and keeps
  // its channel until it is silent.
  Advance(0);
}

bool Audio::IsActive(std::string_view event, const SceneObject* on) const {
  return std::ranges::any_of(voices_,
                             [&](const auto& voice) { return voice && voice->Is(event, on); });
}

bool Audio::SetSwitch(std::string_view event, std::string_view option) {
  if (!FindOption(event, option).entry) return false;
  // Stores the option and compares it with the former one in one step. The same option again must
  // not restart a loop that is playing.
  if (std::exchange(switches_[std::string(event)], option) == option) return true;
  // What is said once is said to its end.
  const auto* playing = Find(voices_, [&](const auto& voice) {
    return voice && voice->Is(event, nullptr) && voice->event.loop;
  });
  if (!playing) return true;
  // Read before Stop, which may empty the voice that is pointed to.
  const SceneObject* on = (*playing)->on;
  Stop(event);
  return Play(event, on);
}

// ---- Volumes ----

void Audio::SetGroupVolume(std::string_view group, float volume) {
  groupVolumes_.insert_or_assign(std::string(group), volume);
}

// Visits the name and the record, if there is one, of the group and of those that it is within.
template <class Visit>
void Audio::ForEachGroupFrom(std::string_view name, Visit visit) const {
  constexpr int kMaxDepth = 8;  // banks may have groups within one another
  for (int depth = 0; depth < kMaxDepth && !name.empty(); ++depth) {
    const SoundGroup* group = FindInBanks(&SoundBank::groups, [&](const SoundGroup& other) {
                                return other.name == name;
                              }).entry;
    visit(name, group);
    // A group without a record has nothing around it, so the walk ends after its name was visited.
    name = group ? std::string_view(group->within) : "";
  }
}

float Audio::VolumeOf(std::string_view innermost) const {
  float volume = 1;
  ForEachGroupFrom(innermost, [&](std::string_view name, const SoundGroup* group) {
    // All factors multiply, from the innermost group outwards. A group of volume 0.5 that is
    // ducked to 0.4, with a set volume of 0.5, comes to 0.1. An empty duckedBy never sounds and so
    // leaves the volume alone.
    if (group) volume *= group->volume * (IsSounding(group->duckedBy) ? group->duckedTo : 1);
    if (const auto set = groupVolumes_.find(name); set != groupVolumes_.end())
      volume *= set->second;
    for (const std::string& on : presets_) {
      // A preset is a set of records with the same name, one for each group that it changes.
      // Groups without one keep their volume.
      const auto preset = FindInBanks(&SoundBank::presets, [&](const SoundPreset& other) {
        return other.name == on && other.group == name;
      });
      if (preset.entry) volume *= preset.entry->volume;
    }
  });
  return volume;
}

bool Audio::IsSounding(std::string_view group) const {
  if (group.empty()) return false;
  bool sounding = false;
  for (const auto& voice : voices_) {
    if (!voice) continue;
    // A voice counts for its own group and for those around it, so ducking by an outer group also
    // reacts to sounds of the inner ones. Voices that are fading out still count.
    ForEachGroupFrom(voice->event.group,
                     [&](std::string_view name, const SoundGroup*) { sounding |= name == group; });
  }
  return sounding;
}

SoundDevice::Loudness Audio::LoudnessOf(const Voice& voice) const {
  float volume = voice.event.volume * voice.fade * voice.mixed, side = 0;
  if (voice.position && listener && voice.event.range > 0) {
    // Measured in ranges: 0 is at the listener, 1 is where the sound is lost. At half the range
    // straight to one side the volume is 0.5 and side is 0.5 or -0.5, so the nearer ear gets 0.5
    // and the farther one 0.25. Beyond the range the volume turns negative and is clamped to 0.
    // Without a place, a listener or a range both ears get the same.
    const Vector3 away = (*voice.position - listener->Position()) / voice.event.range;
    volume *= 1 - Magnitude(away);
    side = Dot(away, listener->Rotation() * kViewRight);
  }
  volume = std::clamp(volume, 0.0f, 1.0f);
  return {volume * std::clamp(1 - side, 0.0f, 1.0f), volume * std::clamp(1 + side, 0.0f, 1.0f)};
}

void Audio::Advance(float seconds) {
  for (int channel = 0; channel < SoundDevice::kChannels; ++channel) {
    auto& voice = voices_[channel];
    if (!voice) continue;
    // The voice is moved on first, so that the device gets this frame's loudness, or a stop if the
    // voice has just ended.
    if (!Advance(*voice, seconds)) voice.reset();
    if (device_) voice ? device_->SetLoudness(channel, LoudnessOf(*voice)) : device_->Stop(channel);
  }
}

bool Audio::Advance(Voice& voice, float seconds) const {
  const SoundEvent& event = voice.event;
  const auto isInUse = [this](const auto& bank) { return bank && Contains(banks_, bank); };
  // Comes before anything else is done with the voice, since a bank that was taken out may not
  // exist any longer.
  if (!isInUse(voice.eventBank) || !isInUse(voice.clipBank)) return false;
  // It began somewhere in a frame, so it ends a frame late rather than early.
  if (!event.loop && voice.secondsLeft <= 0) return false;
  voice.secondsLeft -= seconds;

  if (voice.on) {
    voice.position = voice.on->Position();
  } else if (voice.position && event.loop) {
    // The object that the sound was on is gone. A loop would go on for ever, so it fades out; a
    // single sound plays to its end at the last known place.
    voice.stopping = true;
  }
  // The share of a full fade that fits into this time: 0.1 seconds of a fade of 0.5 move it by
  // 0.2. Without a fade the step is 1, which reaches either end at once.
  const float fade = event.fadeSeconds > 0 ? seconds / event.fadeSeconds : 1;
  voice.fade = std::clamp(voice.fade + (voice.stopping ? -fade : fade), 0.0f, 1.0f);
  constexpr float kMixSeconds = 0.2f;  // from silent to full
  const float most = seconds / kMixSeconds;
  // Moves towards the wanted volume by a limited step, so that ducking and sliders don't jump: 0.1
  // seconds allow a change of at most 0.5.
  voice.mixed += std::clamp(VolumeOf(event.group) - voice.mixed, -most, most);
  return !voice.stopping || voice.fade > 0;
}

}  // namespace vorn
