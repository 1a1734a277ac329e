/*
 * Plays clips through SDL_mixer channels and streams one piece of music beside them. FindOrLoad
 * loads a clip on first use and keeps it until the destructor, so the pointers in the list of
 * delayed clips stay valid while OnTick waits to start them. Without a device, Play and PlayMusic
 * report success before they touch a file.
 */
#include "player.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace sound {

namespace {

constexpr int Frequency = 44100;
constexpr int Channels = 2;
constexpr int BufferSamples = 1024;  // 23 ms of latency
constexpr int BytesPerSample = 2;
constexpr int MaxSimultaneousClips = 32;

// Parameters of SDL_mixer.
constexpr int AllChannels = -1;
constexpr int AnyFreeChannel = -1;
constexpr int Forever = -1;

// Clamps first, so 0.5 gives 64 of MIX_MAX_VOLUME's 128, and 3 gives 128.
int ToMixerVolume(float volume) {
  return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

}  // namespace

Player::Player(std::filesystem::path folder) : _folder(std::move(folder)) {
  _hasDevice = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
               Mix_OpenAudio(Frequency, MIX_DEFAULT_FORMAT, Channels, BufferSamples) == 0;
  if (!_hasDevice) {
    core::LogInfo("Sound is not available: {0}", SDL_GetError());
    return;
  }
  Mix_AllocateChannels(MaxSimultaneousClips);
}

Player::~Player() {
  if (_hasDevice) {
    Mix_HaltChannel(AllChannels);
    // Must come before Mix_CloseAudio. If it were left to the destruction of the member, the music
    // would be freed after the mixer had closed.
    StopMusic();
    for (const auto& [name, clip] : _clips) {
      Mix_FreeChunk(clip);
    }
    Mix_CloseAudio();
  }
  SDL_QuitSubSystem(SDL_INIT_AUDIO);  // needed even if Mix_OpenAudio has failed
}

Mix_Chunk* Player::FindOrLoad(const std::string& clip) {
  // A new entry starts as null and an old one is left alone, so a missing file is looked for only
  // once.
  auto [entry, isNew] = _clips.try_emplace(clip);
  if (isNew && _hasDevice) {
    entry->second = Mix_LoadWAV((_folder / (clip + ".wav")).c_str());
  }
  return entry->second;
}

bool Player::Play(const std::string& clip, float volume, double delaySeconds) {
  if (!_hasDevice) {
    return true;
  }
  Mix_Chunk* chunk = FindOrLoad(clip);
  if (!chunk) {
    return false;
  }
  if (delaySeconds > 0) {
    _delayedClips.push_back({chunk, volume, core::Delay(delaySeconds)});
  } else {
    Start(chunk, volume);
  }
  return true;
}

void Player::Start(Mix_Chunk* clip, float volume) const {
  int channel = Mix_PlayChannel(AnyFreeChannel, clip, /*loops=*/0);
  // If all channels are busy, the result is -1 and the clip is dropped. A channel keeps the volume
  // of its previous clip, so the volume is set after each start.
  if (channel >= 0) {
    Mix_Volume(channel, ToMixerVolume(volume));
  }
}

void Player::OnTick() {
  for (const DelayedClip& delayed : _delayedClips) {
    if (delayed.delay.IsDone()) {
      Start(delayed.clip, delayed.volume);
    }
  }
  std::erase_if(_delayedClips, [](const DelayedClip& delayed) { return delayed.delay.IsDone(); });
}

void Player::Stop() {
  _delayedClips.clear();
  if (_hasDevice) {
    Mix_HaltChannel(AllChannels);
  }
}

bool Player::PlayMusic(const std::string& clip) {
  if (!_hasDevice) {
    return true;
  }
  // The old music ends even if the new file turns out to be missing.
  StopMusic();
  Mix_Music* music = Mix_LoadMUS((_folder / (clip + ".wav")).c_str());
  if (!music) {
    return false;
  }
  // The deleter is stored with the pointer, so resetting _music both stops and frees the music.
  _music = {music, Mix_FreeMusic};
  Mix_PlayMusic(music, Forever);
  return true;
}

void Player::StopMusic() { _music.reset(); }

void Player::SetVolume(float volume) {
  if (_hasDevice) {
    Mix_MasterVolume(ToMixerVolume(volume));
    // The master volume scales the channels but not the music, which needs its own call.
    Mix_VolumeMusic(ToMixerVolume(volume));
  }
}

double Player::GetClipSeconds(const std::string& clip) {
  Mix_Chunk* chunk = FindOrLoad(clip);
  // The divisor is 2 * 2 * 44100 = 176400 bytes per second, so 88200 bytes give 0.5.
  return chunk ? chunk->alen / static_cast<double>(BytesPerSample * Channels * Frequency) : 0;
}

}  // namespace sound
