#include "framework/social/profile_pictures.h"

#include "engine/render/picture.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/net/http_service.h"

namespace vantrel {

namespace {

using Resolution = FacebookProfilePictureResolution;

std::optional<Resolution> TryDownCastResolution(Resolution resolution) {
    if (resolution == Resolution::High) return Resolution::Normal;
    if (resolution == Resolution::Normal) return Resolution::Low;
    return std::nullopt;
}

}  // namespace

void ProfilePictures::Get(HTTPService& http, const std::string& address, const std::string& userId,
                          Resolution resolution, const OnPicture& onComplete) {
    const Key key(userId, resolution);
    const auto [place, isNew] = _cachedProfilePictures.try_emplace(key);
    if (place->second.picture) return onComplete(place->second.picture);
    place->second.callbacks.push_back(onComplete);
    if (!isNew) return;

    const std::string side = std::to_string(static_cast<int>(resolution));
    const std::string uri = address + "/" + userId + "/picture?width=" + side + "&height=" + side;
    Debugger::Log("[Service][Facebook] GetProfilePicture ", uri);
    HTTPOptions options{.requestConfig = HTTPRequestConfig(), .queryData = {}, .progressCallback = {}};
    options.requestConfig->HttpDataFormat = HTTPDataFormats::RawData;
    options.requestConfig->TimeoutMS = http.GetBasicConfig().TimeoutMS;
    options.requestConfig->PrintError = false;
    const auto answered = [this, &http, address, key, uri](const APIResponse<std::string>& response) {
        std::optional<Picture> picture = DecodePicture(response.Data);
        if (picture) return Loaded(key, std::make_shared<const Picture>(std::move(*picture)));
        Debugger::Log("[Service][Facebook] OnGetProfilePicture failed ",
                      response.ToString() + ", " + std::string(EnumName(key.second)) + ", " + uri);
        const auto smaller = TryDownCastResolution(key.second);
        if (!smaller) return Loaded(key, nullptr);
        Get(http, address, key.first, *smaller, [this, key](const FacePtr& other) { Loaded(key, other); });
    };
    http.GetBytes(uri, answered, std::move(options));
}

void ProfilePictures::Loaded(const Key& key, const FacePtr& picture) {
    const auto place = _cachedProfilePictures.find(key);
    if (place == _cachedProfilePictures.end()) return;  // cleared meanwhile
    const std::vector<OnPicture> callbacks = std::exchange(place->second.callbacks, {});
    place->second.picture = picture;
    // Whoever asks later tries again.
    if (!picture) _cachedProfilePictures.erase(place);
    for (const OnPicture& callback : callbacks) callback(picture);
}

ProfilePictures::FacePtr ProfilePictures::FindAny(const std::string& userId) const {
    for (const Resolution resolution : {Resolution::High, Resolution::Normal, Resolution::Low}) {
        const auto place = _cachedProfilePictures.find({userId, resolution});
        if (place != _cachedProfilePictures.end() && place->second.picture) return place->second.picture;
    }
    return nullptr;
}

}  // namespace vantrel
