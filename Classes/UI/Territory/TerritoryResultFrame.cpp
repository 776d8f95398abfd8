#include "Classes/UI/Territory/TerritoryResultFrame.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/UI/Territory/TerritoryScreens.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t {
    TextTitle = 992753,
    TextTrunks = 992760,
    TextCameLater = 992761,
    TextWon = 992764,
    TextPlace = 992765,
    TextPoints = 992771
};

uint32_t ownGuild() { return uint32_t(Guild::record().guildId); }

// Returns the place of the player's guild as a text; empty if it wasn't in the war.
std::string ownPlace(const std::vector<War::Ranked>& ranks) {
    const auto own = std::ranges::find_if(
        ranks, [](const War::Ranked& entry) { return entry.guild.guildId == ownGuild(); });
    if (own == ranks.end()) return "";
    return own->rank ? formatText(GetTextInfo(TextPlace), own->rank + 1) : GetTextInfo(TextWon);
}

}  // namespace

void TerritoryResultFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("CanvasResult.BtnExit", [this] {
        Close();
        War::Instance()->ExitTerritory();
    });
    onClick("CanvasResult.BtnTake", [] { takeTerritoryReward(nullptr); });
}

void TerritoryResultFrame::onBackKey() { tapOn(get("CanvasResult.BtnExit")); }

void TerritoryResultFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasResult.BtnExit.Label", Texts::Leave);
    setText("CanvasResult.BtnTake.Label", Texts::Take);
    setText("CanvasResult.TitleLabel", TextTitle);
}

void TerritoryResultFrame::_initData() {
    BaseFrame::_initData();
    const MSG_RESP_TERRITORY_RESULT& result = War::Instance()->result();
    const auto ranks = War::SortBattleRank(Message::entries(result.guilds, result.count));
    setText("CanvasResult.PlaceLabel", ownPlace(ranks));
    for (size_t i = 0; i < std::size(result.guilds); ++i) {
        auto* row = get<D_Canvas>(formatText("CanvasResult.CanvasItem%d", i + 1));
        row->setVisible(i < ranks.size());
        if (i >= ranks.size()) continue;
        const auto& [guild, rank] = ranks[i];
        row->Show("Own", guild.guildId == ownGuild());
        row->SetPicture("ImageFlag", War::Instance()->GetTyConsoritiaFlagRes(guild.guildId));
        row->SetText("LabelName", text(guild.name));
        row->SetText("LabelScore", std::to_string(guild.forts));
        row->SetText("LabelPoints", formatText(GetTextInfo(TextPoints), guild.score));
        row->SetText("LabelPos", std::to_string(rank + 1));
    }
    setText("CanvasResult.PayLabel", "");
    m_hadReward = false;
    showButtons(false);
    War::Instance()->MyRequestTerritoryTime();  // the answer has the reward, and calls `Refresh`
    playBounce(get("CanvasResult"));
}

void TerritoryResultFrame::Refresh() {
    const MSG_RESP_TERRITORY_TIME& time = War::Instance()->time();
    if (!IsShow() || time.phase == War::Fights) return;
    const bool hasReward = time.reward > 0;
    std::string pay = formatText(GetTextInfo(TextTrunks), time.reward);
    if (!hasReward) pay = GetTextInfo(m_hadReward ? Texts::PlaceHasPaid : TextCameLater);
    setText("CanvasResult.PayLabel", pay);
    m_hadReward |= hasReward;
    showButtons(hasReward);
}

void TerritoryResultFrame::showButtons(bool hasReward) {
    constexpr float alone = 220, besideTheOther = 110;
    show("CanvasResult.BtnTake", hasReward);
    placeFromStart(get("CanvasResult.BtnExit"), hasReward ? besideTheOther : alone);
}
