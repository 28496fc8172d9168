#pragma once

#include <string>

namespace vantrel {

class Preferences;

/// Keeps a text for each product whose purchase is under way, across runs of the game.
class PayloadStorage {
public:
    explicit PayloadStorage(Preferences& preferences) : _preferences(preferences) {}

    /// The text for a product, empty without one.
    std::string GetPayload(const std::string& productId) const;
    void SavePayload(const std::string& productId, const std::string& payload);
    void DeletePayload(const std::string& productId);

private:
    Preferences& _preferences;
};

}  // namespace vantrel
