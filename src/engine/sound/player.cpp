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
constexpr int Buffer = 1024;  // which is heard 23 ms later
constexpr int MostAtOnce = 32;

}  // namespace

Player::Player(std::filesystem::path folder) : _folder(std::move(folder)) {
  _isOpen =
      SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(Frequency, MIX_DEFAULT_FORMAT, Channels, Buffer) == 0;
  if (!_isOpen) {
    core::LogInfo("There is no sound: {0}", SDL_GetError());
    return;
  }
  Mix_AllocateChannels(MostAtOnce);
}

Player::~Player() {
  if (_isOpen) {
    Mix_HaltChannel(-1);
    StopMusic();
    for (const auto& [name, clip] : _clips) {
      Mix_FreeChunk(clip);
    }
    Mix_CloseAudio();
  }
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

Mix_Chunk* Player::Find(const std::string& clip) {
  auto [place, isNew] = _clips.try_emplace(clip);
  if (isNew && _isOpen) {
    place->second = Mix_LoadWAV((_folder / (clip + ".wav")).c_str());
  }
  return place->second;
}

bool Player::Play(const std::string& clip, float volume, double delaySeconds) {
  Mix_Chunk* found = Find(clip);
  if (found && delaySeconds > 0) {
    _delayed.push_back({found, volume, core::Delay(delaySeconds)});
  } else if (found) {
    Start(found, volume);
  }
  return found || !_isOpen;
}

void Player::Start(Mix_Chunk* clip, float volume) const {
  int channel = Mix_PlayChannel(-1, clip, 0);
  if (channel >= 0) {
    Mix_Volume(channel, static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME)));
  }
}

void Player::OnTick() {
  std::erase_if(_delayed, [&](const Delayed& sound) {
    if (sound.wait.IsDone()) {
      Start(sound.clip, sound.volume);
    }
    return sound.wait.IsDone();
  });
}

void Player::Stop() {
  _delayed.clear();
  if (_isOpen) {
    Mix_HaltChannel(-1);
  }
}

bool Player::PlayMusic(const std::string& clip) {
  if (!_isOpen) {
    return true;
  }
  StopMusic();
  Mix_Music* music = Mix_LoadMUS((_folder / (clip + ".wav")).c_str());
  if (music) {
    _music = {music, Mix_FreeMusic};
    Mix_PlayMusic(music, -1);
  }
  return music;
}

void Player::StopMusic() { _music.reset(); }

void Player::SetVolume(float volume) {
  if (_isOpen) {
    int whole = static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
    Mix_MasterVolume(whole);
    Mix_VolumeMusic(whole);
  }
}

double Player::LengthOf(const std::string& clip) {
  Mix_Chunk* found = Find(clip);
  return found ? found->alen / (2.0 * Channels * Frequency) : 0;
}

}  // namespace sound
