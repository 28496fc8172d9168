#include "framework/ui/components.h"

#include "framework/platform/sound_player.h"
#include "framework/ui/context_fields.h"
#include "framework/ui/dropdown.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/horizontal_scroll_snap.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/mistap_guard.h"
#include "framework/ui/pooled_scroll_rect.h"
#include "framework/ui/progress_view.h"
#include "framework/ui/screen_safe_area.h"
#include "framework/ui/scroll_rect_extended.h"
#include "framework/ui/tabs.h"
#include "framework/ui/text_localization_proxy.h"
#include "framework/ui/timer_text_mesh.h"
#include "framework/ui/toggle_switch.h"
#include "framework/ui/transitions.h"
#include "framework/ui/typed_text.h"
#include "framework/ui/ui_refresh_view.h"

namespace vantrel {

void AddFrameworkUiComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<Transition>(),
                                   &ClassOf<FadeTransition>(),
                                   &ClassOf<ScaleTransition>(),
                                   &ClassOf<AnimatorTransition>(),
                                   &ClassOf<ImageColorTransition>(),
                                   &ClassOf<SoundTransition>(),
                                   &ClassOf<SoundPlayer>(),
                                   &ClassOf<AudioSourcePlayer>(),
                                   &ClassOf<MusicPlayer>(),
                                   &ClassOf<LegacyAnimationTransition>(),
                                   &ClassOf<BaseView>(),
                                   &ClassOf<ExtendedButton>(),
                                   &ClassOf<MistapGuard>(),
                                   &ClassOf<ExtendedText>(),
                                   &ClassOf<TextLocalizationProxy>(),
                                   &ClassOf<ToggleSwitch>(),
                                   &ClassOf<TimerTextMesh>(),
                                   &ClassOf<ImageProgressView>(),
                                   &ClassOf<ScreenSafeArea>(),
                                   &ClassOf<HorizontalScrollSnap>(),
                                   &ClassOf<Dropdown>(),
                                   &ClassOf<TypedText>(),
                                   &ClassOf<PooledScrollRect>(),
                                   &ClassOf<UIRefreshView>(),
                                   &ClassOf<ScrollRectExtended>(),
                                   &ClassOf<StateTabButtonView>(),
                                   &ClassOf<BaseTabContentView>(),
                                   &ClassOf<BaseTabHolderView>(),
                                   &ClassOf<TextContextField>(),
                                   &ClassOf<ActionButtonContextField>()});
}

}  // namespace vantrel
