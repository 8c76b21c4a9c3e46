/*
 * Turns the bytes of a .wav file into 16-bit stereo at kSampleRate, either at once or through the
 * Decoder service, in which case the clip keeps its former samples_ object and lets that expect
 * the result.
 */
#include "engine/audio/sound_clip.h"

#include <SDL2/SDL_audio.h>
#include <fmt/format.h>

#include "engine/assets/decoder.h"
#include "engine/scene/scene.h"
#include "engine/templates/element.h"

namespace vorn {
namespace {

SoundSamples DecodeWav(std::string_view bytes) {
  SDL_AudioSpec format;
  Uint8* data = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, &format,
                      &data, &size)) {
    throw Mistake(SDL_GetError());
  }
  const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> loaded(data, SDL_FreeWAV);
  // A file that claims a few samples a second would grow enormously.
  constexpr int kLowestRate = 4000;
  // At 4000 a second the samples already grow about elevenfold on the way to 44,100.
  if (format.freq < kLowestRate) {
    throw Mistake(fmt::format("its sample rate is below {}", kLowestRate));
  }

  const std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> converter(
      SDL_NewAudioStream(format.format, format.channels, format.freq, AUDIO_S16SYS, 2, kSampleRate),
      SDL_FreeAudioStream);
  // Without the flush the converter could hold back the end of the sound, waiting for more input.
  if (!converter || SDL_AudioStreamPut(converter.get(), data, static_cast<int>(size)) != 0 ||
      SDL_AudioStreamFlush(converter.get()) != 0) {
    throw Mistake(SDL_GetError());
  }
  const int converted = SDL_AudioStreamAvailable(converter.get());
  // From bytes to single values: one second takes 176,400 bytes, which are 88,200 values or 44,100
  // pairs.
  std::vector<int16_t> samples(converted / sizeof(int16_t));
  SDL_AudioStreamGet(converter.get(), samples.data(), converted);
  return std::make_shared<std::vector<int16_t>>(std::move(samples));
}

}  // namespace

void SoundClip::ReadBytes(std::string_view bytes) {
  Decoder& decoder = Service<Decoder>();
  if (!decoder.takesFiles) {
    samples_->Get() = DecodeWav(bytes);
    return;
  }
  // The task owns a copy of the bytes, because it may run after the caller's view has ended.
  samples_->Expect(decoder.Start([file = std::string(bytes)] { return DecodeWav(file); }), Name());
}

REGISTER_ASSET(SoundClip, ".wav");

}  // namespace vorn
