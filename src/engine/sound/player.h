#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/task.h"

struct Mix_Chunk;

namespace sound {

/// Plays sound clips, several at a time, and repeats one of them as music. Clips are identified by their file names
/// without the extension. Without a sound device, all calls succeed but play nothing.
class Player : public core::Service {
 public:
  explicit Player(std::filesystem::path folder);
  ~Player() override;

  /// Returns false if there is no such clip. `volume` is a fraction of the volume set with SetVolume.
  bool Play(const std::string& clip, float volume = 1, double delaySeconds = 0);

  /// Stops all clips, including delayed ones, but not the music.
  void Stop();

  bool PlayMusic(const std::string& clip);
  void StopMusic();

  /// Sets the volume of all sounds and the music, from 0 to 1.
  void SetVolume(float volume);

  /// Returns 0 if there is no such clip.
  double GetClipSeconds(const std::string& clip);

 private:
  struct DelayedClip {
    Mix_Chunk* clip;
    float volume;
    core::Task<> delay;
  };

  void OnTick() override;
  Mix_Chunk* FindOrLoad(const std::string& clip);
  void Start(Mix_Chunk* clip, float volume) const;

  std::filesystem::path _folder;
  bool _hasDevice;
  std::map<std::string, Mix_Chunk*> _clips;  // loaded so far; null if the file is missing
  std::vector<DelayedClip> _delayedClips;
  std::shared_ptr<void> _music;  // streamed from its file, because it is long
};

}  // namespace sound
