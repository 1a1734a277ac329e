#pragma once

#include "engine/net/http.h"
#include "engine/scene/graphics.h"
#include "engine/scene/template.h"

namespace client {

/// Shows the progress of an upload as a ring. Before and after the data is sent, shows a spinner instead.
class UploadRing : public Component {
 public:
  void Show(net::UploadProgress uploadProgress) {
    _uploadProgress = std::move(uploadProgress);
    SetActive(_uploadProgress != nullptr);
  }

  void OnUpdate() override {
    float progress = _uploadProgress ? _uploadProgress->load() : 0;
    bool isSending = progress > 0 && progress < 1;
    _loader->SetActive(!isSending);
    _ring->SetActive(isSending);
    _progressArc->SetFillAmount(progress);
  }

 private:
  Child<Node> _loader{"loader"};
  Child<Node> _ring{"ring"};
  Child<Box> _progressArc{"sent"};
  net::UploadProgress _uploadProgress;
};

}  // namespace client
