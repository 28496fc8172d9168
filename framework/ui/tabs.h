#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// A button, or a sign on one, that looks another way while its tab is the one shown.
class StateTabButtonView : public BaseView {
public:
    virtual void ChangeSelectionState(bool isSelected);

private:
    Ref<SceneObject> _tabOn, _tabOff;

public:
    static constexpr FieldNote fieldNotes[] = {{"_tabOn", MayBeUnset}, {"_tabOff", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(StateTabButtonView, (BaseView), (), (), (_tabOn, _tabOff))
};

/// What one tab shows. Without a button it can still be selected by its number.
class BaseTabContentView : public BaseView {
public:
    StateTabButtonView* TabButton() const { return _button.Get(); }
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }

private:
    void SetShown(bool isShown);

    Ref<StateTabButtonView> _button;

public:
    static constexpr FieldNote fieldNotes[] = {{"_button", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(BaseTabContentView, (BaseView), (), (), (_button))
};

/// Shows one of the tabs below it, in the order of the view file.
class BaseTabHolderView : public BaseView {
public:
    /// Raised with the tab, also when the player taps the one that is shown already.
    Event<int> OnTabSelected;

    void Select(int index);
    /// Shows the next tab, and the first one after the last.
    void NextPage() { Select(_currentTab + 1); }
    void PrevPage() { Select(_currentTab - 1); }
    int TotalTabs() const { return static_cast<int>(_tabs.size()); }
    int CurrentTabIndex() const { return _currentTab; }

    void OnCreate() override;

private:
    int InitialTabIndex = 0;

    std::vector<Ref<BaseTabContentView>> _tabs;
    int _currentTab = 0;
    Subscriptions _clicks;

    BOOST_DESCRIBE_CLASS(BaseTabHolderView, (BaseView), (), (), (InitialTabIndex))
};

}  // namespace vantrel
