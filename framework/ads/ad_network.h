#pragma once

#include <boost/describe/enum.hpp>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

enum class AdType { Interstitial = 0, Rewarded = 1 };  ///< one that comes by itself, or one that pays
BOOST_DESCRIBE_ENUM(AdType, Interstitial, Rewarded)

/// Who brings the advertisements. It holds one of each type at a time.
class IAdNetwork : public BaseService {
public:
    virtual void Load(AdType type, Done onLoaded) = 0;
    /// Covers the game with the loaded one, which is used up then. Reports once, when the game can be seen
    /// again: a success when it was watched to its end.
    virtual void Show(AdType type, Done onClosed) = 0;
};

}  // namespace vantrel
