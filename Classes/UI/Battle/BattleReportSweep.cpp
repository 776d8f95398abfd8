// What a sweep has brought, and the way to the next one.
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/DungeonMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
enum : uint32_t { TextExperience = 8, TextNoMoney = 1508, TextWon = 31225, TextAgain = 34552 };
constexpr Color3 White{255, 255, 255}, Red{255, 0, 0};
}  // namespace

void BattleReportFrame::ShowDungeonCleanInfo(const MSG_RESP_ECTYPE_CLEAN& result) {
    const T_DungenInfo* dungeon = StaticDB::Instance()->GetDungenInfo(result.dungeon);
    if (result.result || !dungeon) return;
    m_effects.stop();
    Show();
    m_swept = result.dungeon;
    GameFrame::Instance()->Close();
    for (const char* screen : {"DungenMainFrame", "CleanHeroSetting"}) Screens::close(screen, false);

    for (const char* hidden :
         {"CanvasLeft", "CanvasRight", "ExitBtn", "StrongCanvs", "CleanCanvs.CleanFreeBtn"})
        show(hidden, false);
    for (const char* shown :
         {"CleanCanvs", "CleanCanvs.CleanBtn", "CanvasCenter.CanvasTitle_2", "HeroAddExpBtnCanvs",
          "CanvasCenter.CanvasRes.CanvasHonor", "CanvasCenter.CanvasRes.CanvasHeroClip"})
        show(shown, true);
    const std::string title = "CanvasCenter.CanvasTitle_2.";
    setText(title + "LabelTitle", GetTextInfo(TextWon));
    setText(title + "LabelContent", dungeon->GetName());
    for (const char* damage : {"LabelDamageText", "LabelDamage"}) setText(title + damage, "");

    const uint32_t experience = result.count ? dungeon->CleanExp : 0;
    showAmount("CanvasMoney", std::to_string(dungeon->Gold));
    showAmount("CanvasCrystal", std::to_string(dungeon->Crystal));
    showAmount("CanvasHonor", std::to_string(dungeon->Honor));
    showAmount("CanvasHeroClip", std::to_string(result.heroClips));
    showAmount("CanvasExp", GetTextInfo(TextExperience) + std::to_string(experience));
    m_shareExp = m_heroExp.empty() ? 0 : int(experience / m_heroExp.size());

    const int32_t price = Dungeons::sweepPrice(*dungeon);
    setText("CleanCanvs.CleanBtn.Label", GetTextInfo(TextAgain));
    setText("CleanCanvs.CleanBtn.NumLabel", std::to_string(price));
    get<D_Label>("CleanCanvs.CleanBtn.NumLabel")->SetColor(GetMainPlayer()->GetMoney() < price ? Red : White);
    showResult(true, Dungeons::MostStars);
}

void BattleReportFrame::_cleanDungeon() {
    const T_DungenInfo* dungeon = StaticDB::Instance()->GetDungenInfo(m_swept);
    if (!dungeon) return;
    if (GetMainPlayer()->GetEctypeNum()) {
        if (GetMainPlayer()->GetMoney() < Dungeons::sweepPrice(*dungeon))
            return MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNoMoney);
        return RequestEctypeClean(m_swept);
    }
    auto* road = dynamic_cast<FormBase*>(Screens::get("DungenMainFrame"));
    if (CItemMgr::Instance()->CanUseItem(SweepTicket))
        return FunctionHelp::WantToDo(HelpUseItem, SweepTicket, road);
    Close();
    GameFrame::Instance()->ShowFrame();
    FunctionHelp::WantToDo(HelpDungeon, road);
}
