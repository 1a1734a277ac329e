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

/// Plays clips, which go by the names of their files: any number at once, and one in a loop as music. Where there is no
/// sound device all goes on silently.
class Player : public core::Service {
 public:
  explicit Player(std::filesystem::path folder);
  ~Player() override;

  /// Tells whether there is such a clip. `volume` is a share of that of all.
  bool Play(const std::string& clip, float volume = 1, double delaySeconds = 0);
  void Stop();

  bool PlayMusic(const std::string& clip);
  void StopMusic();

  /// The volume of all, as a share of the greatest.
  void SetVolume(float volume);

  /// In seconds. 0 if there is no such clip.
  double LengthOf(const std::string& clip);

 private:
  struct Delayed {
    Mix_Chunk* clip;
    float volume;
    core::Task<> wait;
  };

  void OnTick() override;
  Mix_Chunk* Find(const std::string& clip);
  void Start(Mix_Chunk* clip, float volume) const;

  std::filesystem::path _folder;
  bool _isOpen;
  std::map<std::string, Mix_Chunk*> _clips;  // that have been asked for; none for those that are missing
  std::vector<Delayed> _delayed;
  std::shared_ptr<void> _music;  // is read while it plays, as it is long
};

}  // namespace sound
