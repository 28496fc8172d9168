#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenAds(Parts& parts);
void OpenChest(Parts& parts);
void OpenFreebies(Parts& parts);
void OpenInventory(Parts& parts);
void OpenMailbox(Parts& parts);
void OpenNotices(Parts& parts);
void OpenPremium(Parts& parts);
void OpenRewards(Parts& parts);
void OpenSales(Parts& parts);
void OpenShop(Parts& parts);

inline void OpenGoods(Parts& parts) {
    OpenAds(parts);
    OpenChest(parts);
    OpenFreebies(parts);
    OpenInventory(parts);
    OpenMailbox(parts);
    OpenNotices(parts);
    OpenPremium(parts);
    OpenRewards(parts);
    OpenSales(parts);
    OpenShop(parts);
}

}  // namespace vantrel
