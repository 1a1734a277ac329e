#include "remote_picture.h"

#include "engine/scene/motion.h"

namespace client {

void RemotePicture::Clear() {
  std::exchange(_cancellation, {}).Cancel();
  SetPicture(nullptr);
  ShowSpinner(false);
}

Task<bool> RemotePicture::ShowWhenLoaded(Task<Handle> load) {
  bool isLoaded = load.IsDone();
  ShowSpinner(!isLoaded);
  Handle picture = co_await std::move(load);
  ShowSpinner(false);
  SetPicture(picture);
  if (picture && !isLoaded) {
    GetNode().SetOpacity(0);
    Play(Fade(*this, 1, 0.2f));
  }
  co_return picture != nullptr;
}

void RemotePicture::ShowSpinner(bool isShown) {
  if (*_spinner) {
    (*_spinner)->SetActive(isShown);
  }
}

}  // namespace client
