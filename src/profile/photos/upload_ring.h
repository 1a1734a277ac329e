#pragma once

#include "engine/net/http.h"
#include "engine/scene/graphics.h"
#include "engine/scene/template.h"

namespace client {

/// Shows how much of a picture has been sent. Before and after that it turns, as there is nothing to measure.
class UploadRing : public Component {
 public:
  void Show(net::SentShare sentShare) {
    _sentShare = std::move(sentShare);
    SetActive(_sentShare != nullptr);
  }

  void OnUpdate() override {
    float share = _sentShare ? _sentShare->load() : 0;
    bool isSending = share > 0 && share < 1;
    _loader->SetActive(!isSending);
    _ring->SetActive(isSending);
    _sent->SetAmount(share);
  }

 private:
  Child<Node> _loader{"loader"};
  Child<Node> _ring{"ring"};
  Child<Box> _sent{"sent"};
  net::SentShare _sentShare;
};

}  // namespace client
