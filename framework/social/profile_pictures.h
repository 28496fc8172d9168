#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

class HTTPService;
struct Picture;

/// The sizes of a face. Each one's number is its side in pixels.
enum class FacebookProfilePictureResolution { Low = 64, Normal = 128, High = 256 };
BOOST_DESCRIBE_ENUM(FacebookProfilePictureResolution, Low, Normal, High)

/// The profile pictures of the network's people. Each is loaded once, however many ask for it; who has no
/// large one is shown by a smaller one.
class ProfilePictures {
public:
    using Resolution = FacebookProfilePictureResolution;
    using FacePtr = std::shared_ptr<const Picture>;
    using OnPicture = std::function<void(const FacePtr&)>;  ///< none when there is no face at all

    /// Brings somebody's face. `address` is that of the network.
    void Get(HTTPService& http, const std::string& address, const std::string& userId, Resolution resolution,
             const OnPicture& onComplete);
    /// The largest face of somebody that is loaded.
    FacePtr FindAny(const std::string& userId) const;
    void Clear() { _cachedProfilePictures.clear(); }

private:
    using Key = std::pair<std::string, Resolution>;
    struct FacebookProfilePictureResult {
        FacePtr picture;  ///< none while it is on its way
        std::vector<OnPicture> callbacks;
    };

    void Loaded(const Key& key, const FacePtr& picture);

    std::map<Key, FacebookProfilePictureResult> _cachedProfilePictures;
};

}  // namespace vantrel
