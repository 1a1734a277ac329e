#pragma once

#include "client.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class ImagesLoader;
struct ResourceShopItem;

/// Says why one should take a pack.
class ShopLabelComponent : public Component {
 public:
  /// Gives the look for the pack, or none if nothing is to be said.
  std::string_view TryApplyGroup(const ResourceShopItem& item) const;

 private:
  Child<States> _look{"look"};
  Child<LocalizedText> _text{"text"};
};

/// A pack with what is in it, its price, and what it has cost before.
class ShopItemComponent : public Component {
 public:
  void Initialize(const ResourceShopItem& item);

 private:
  void ShowResources(const ResourceShopItem& item) const;
  void ShowPrice(const ResourceShopItem& item) const;
  Task<> ShowImage(std::string url);

  Inject<ImagesLoader> _images;
  Child<States> _colours{"colours"};
  Child<RemotePicture> _image{"image"};
  Child<Text> _amount{"amount"};
  Child<States> _vip{"vip"};
  Child<Text> _oldAmount{"oldAmount"};
  Child<Text> _bonusPercent{"bonusPercent"};
  Child<States> _discount{"discount"};
  Child<Text> _oldPrice{"oldPrice"};
  Child<Text> _price{"price"};
  Child<Text> _saleBadge{"saleBadge"};
  Child<ShopLabelComponent> _label{"label"};
};

}  // namespace client
