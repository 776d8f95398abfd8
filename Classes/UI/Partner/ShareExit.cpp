/*
 * Gives the leave and share buttons inside `exits` their texts and moves each callback into the
 * tap on its button, passing `report` as the frame for both taps.
 */
#include "Classes/UI/Partner/ShareExit.h"

#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Canvas.h"

void attachShareExit(BaseFrame* report, D_Canvas* exits, std::function<void()> leave,
                     std::function<void()> share) {
    constexpr uint32_t textShare = 37206;
    exits->SetText("CanvasVelmoraExit.Label", Texts::Leave);
    exits->SetText("CanvasShare.Label", textShare);
    onTap(exits->Find("CanvasVelmoraExit"), report, std::move(leave));
    onTap(exits->Find("CanvasShare"), report, std::move(share));
}
