#include "framework/ui/horizontal_scroll_snap.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr float EaseSpeed = 13;    ///< share of the way per second
constexpr float Close = 0.0004f;   ///< of the whole way; less than a pixel
constexpr float SwipeSpeed = 700;  ///< units a second

}  // namespace

void HorizontalScrollSnap::OnCreate() {
    ScrollArea::OnCreate();
    ArrangePages();
    _currentPage = _currentFakePage = _startingScreen;
    SetNormalizedPosition({static_cast<float>(_currentPage) * PageSize(), 0});
}

void HorizontalScrollSnap::ArrangePages() {
    if (!Content()) return;  // in a view that has no file yet
    const auto count = static_cast<float>(PagesCount());
    Content()->Rect()->SetPivot({0, 0.5f});
    Content()->Rect()->SetAnchors({0, 0}, {count, 1});
    Content()->Rect()->SetOffsets({}, {});
    for (int i = 0; i < PagesCount(); ++i) {
        RectTransform& page = *Content()->Children()[static_cast<size_t>(i)]->Rect();
        page.SetAnchors({static_cast<float>(i) / count, 0}, {static_cast<float>(i + 1) / count, 1});
        page.SetOffsets({}, {});
    }
}

int HorizontalScrollSnap::PagesCount() const {
    return Content() ? static_cast<int>(Content()->Children().size()) : 0;
}

int HorizontalScrollSnap::NearestPage() const {
    return std::clamp(static_cast<int>(std::lround(NormalizedPosition().x / PageSize())), 0,
                      std::max(PagesCount() - 1, 0));
}

void HorizontalScrollSnap::SetCurrentPage(int page) {
    if (page < 0 || page >= PagesCount() || page == _currentPage) return;
    _currentPage = _currentFakePage = page;
    OnSelectionPageChanged.Raise(page);
}

void HorizontalScrollSnap::BeginMove() {
    OnSelectionChangeStart.Raise();
    _isMoving = true;
}

void HorizontalScrollSnap::ChangePage(int page) {
    if (page == _currentPage || page < 0 || page >= PagesCount()) return;
    BeginMove();
    SetCurrentPage(page);
}

void HorizontalScrollSnap::Hold() {
    BeginMove();
    _isHeld = true;
}

void HorizontalScrollSnap::ScrollToClosest() {
    _isHeld = false;
    SetCurrentPage(NearestPage());
}

/// Once disabled, this is not told that the finger has left.
void HorizontalScrollSnap::OnDisable() {
    ScrollArea::OnDisable();
    _isHeld = false;
}

void HorizontalScrollSnap::OnBeginDrag(const PointerEvent& event) {
    ScrollArea::OnBeginDrag(event);
    BeginMove();
}

void HorizontalScrollSnap::OnEndDrag(const PointerEvent& event) {
    const float speed = Velocity().x;
    ScrollArea::OnEndDrag(event);
    int page = NearestPage();
    // A swipe leads to the page that it points at, also back from one that was only looked at; but never
    // further than to the next one.
    const int next = page + (speed < 0 ? 1 : -1);
    if (std::abs(speed) > SwipeSpeed && std::abs(next - _currentPage) <= 1) page = next;
    SetCurrentPage(page);
}

/// Eases towards the page, and puts the pages right when the window gets another shape.
void HorizontalScrollSnap::Ease() {
    const float target = static_cast<float>(_currentPage) * PageSize(), here = NormalizedPosition().x;
    const float left = (here - target) * std::exp(-EaseSpeed * Engine().clock->Delta());
    const bool isThere = std::abs(left) < Close;
    if (here != target) SetNormalizedPosition({isThere ? target : target + left, 0});
    if (isThere && std::exchange(_isMoving, false)) OnSelectionChangeEnd.Raise(_currentPage);
}

void HorizontalScrollSnap::FadeNeighbours() {
    const float position = NormalizedPosition().x / PageSize();
    for (int i = 0; i < PagesCount(); ++i) {
        auto* group = Content()->Children()[static_cast<size_t>(i)]->Get<CanvasGroup>();
        if (!group) continue;
        const float nearness = std::max(1 - std::abs(position - static_cast<float>(i)), 0.0f);
        group->SetAlpha(std::min(2 * nearness, 1.0f));
        group->SetBlocksTouches(nearness > 0);
    }
}

void HorizontalScrollSnap::OnLateUpdate() {
    const bool isLoose = !Dragging() && !_isHeld;
    if (isLoose) Ease();
    ScrollArea::OnLateUpdate();
    FadeNeighbours();
    const int page = isLoose ? _currentPage : NearestPage();
    if (std::exchange(_currentFakePage, page) != page) OnFakeSelectionPageChanged.Raise(page);
}

}  // namespace vantrel
