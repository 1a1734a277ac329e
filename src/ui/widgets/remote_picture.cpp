/*
 * Shows a spinner while a picture loads, then puts the picture in its place and fades it in unless
 * it was already there.
 */
#include "remote_picture.h"

#include "engine/scene/motion.h"

namespace client {

void RemotePicture::Clear() {
  std::exchange(_cancellation, {}).Cancel();
  SetPicture(nullptr);
  ShowSpinner(false);
}

Task<bool> RemotePicture::ShowWhenLoaded(Task<Handle> load) {
  constexpr float FadeSeconds = 0.2f;
  // Ask before co_await, because the task is moved away there.
  bool isCached = load.IsDone();
  ShowSpinner(!isCached);
  Handle picture = co_await std::move(load);
  ShowSpinner(false);
  SetPicture(picture);
  if (picture && !isCached) {
    GetNode().SetOpacity(0);
    Play(Fade(*this, 1, FadeSeconds));
  }
  co_return picture != nullptr;
}

void RemotePicture::ShowSpinner(bool isShown) {
  if (*_spinner) {
    (*_spinner)->SetActive(isShown);
  }
}

}  // namespace client
