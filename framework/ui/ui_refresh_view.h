#pragma once

#include "engine/ui/scroll_area.h"

namespace vantrel {

/// Pull to refresh: fetches a list anew when a player pulls it beyond its end and lets go.
///
/// It lies on the object of a `ScrollArea`. The sign lies in the content, just beyond that end, so that
/// pulling uncovers it; it stays in sight until whoever fetches says `EndRefreshing`.
class UIRefreshView : public Component {
public:
    /// Raised once for each pull.
    Event<> OnRefresh;
    void EndRefreshing();

    bool IsPulled() const { return _isPulled; }
    bool IsRefreshing() const { return _isRefreshing; }

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Ref<SceneObject> _loadingRect;  ///< the sign; it turns by itself
    float _pullDistanceRequiredRefresh = 150;
    bool _isAtBottom = false;

    Ref<ScrollArea> _scrollRect;
    bool _isPulled = false, _isRefreshing = false;

    BOOST_DESCRIBE_CLASS(UIRefreshView, (Component), (), (),
                         (_loadingRect, _pullDistanceRequiredRefresh, _isAtBottom))
};

}  // namespace vantrel
