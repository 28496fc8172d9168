/*
 * Keeps one tab of a holder shown and the others hidden. OnCreate collects the tabs and ties each
 * button to its tab's position; Select hides the current tab before it shows the next, and each
 * tab passes its state to its button.
 */
#include "framework/ui/tabs.h"

namespace vantrel {

void StateTabButtonView::ChangeSelectionState(bool isSelected) {
    if (_tabOn) _tabOn->SetActive(isSelected);
    if (_tabOff) _tabOff->SetActive(!isSelected);
}

void BaseTabContentView::SetShown(bool isShown) {
    Object().SetActive(isShown);
    if (_button) _button->ChangeSelectionState(isShown);
}

void BaseTabHolderView::OnCreate() {
    for (BaseTabContentView* tab : Object().GetAllBelow<BaseTabContentView>()) {
        const int index = TotalTabs();
        _tabs.push_back(*tab);
        tab->Hide();
        Button* button = tab->TabButton() ? tab->TabButton()->Object().Get<Button>() : nullptr;
        if (button) _clicks.push_back(button->AddListener([this, index] { Select(index); }));
    }
    if (_tabs.empty()) return;
    _currentTab = InitialTabIndex < TotalTabs() ? InitialTabIndex : 0;
    // The initial tab appears without raising OnTabSelected.
    _tabs[static_cast<size_t>(_currentTab)]->Show();
}

void BaseTabHolderView::Select(int index) {
    if (_tabs.empty()) return;
    if (const auto& tab = _tabs[static_cast<size_t>(_currentTab)]) tab->Hide();
    // Adding the count first lets -1 wrap round: of 4 tabs, -1 gives 3 and 4 gives 0.
    _currentTab = (index + TotalTabs()) % TotalTabs();
    if (const auto& tab = _tabs[static_cast<size_t>(_currentTab)]) tab->Show();
    OnTabSelected.Raise(_currentTab);
}

}  // namespace vantrel
