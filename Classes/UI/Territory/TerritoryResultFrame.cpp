#include "Classes/UI/Territory/TerritoryResultFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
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
constexpr int Rows = 4;
}  // namespace

std::string TerritoryResultFrame::ownPlace(const std::vector<War::Ranked>& ranks) {
    const auto own = std::ranges::find(ranks, uint32_t(Guild::record().guildId),
                                       [](const auto& row) { return uint32_t(row.guild.guildId); });
    if (own == ranks.end()) return "";
    return own->rank ? formatText(GetTextInfo(TextPlace), own->rank + 1) : GetTextInfo(TextWon);
}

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
    const auto ranks = War::SortBattleRank(Message::entries(result.guilds, result.userId ? result.count : 0));
    setText("CanvasResult.PlaceLabel", ownPlace(ranks));
    for (int i = 0; i < Rows; ++i) {
        auto* row = get<D_Canvas>(formatText("CanvasResult.CanvasItem%d", i + 1));
        row->setVisible(i < int(ranks.size()));
        if (i >= int(ranks.size())) continue;
        const auto& [guild, rank] = ranks[size_t(i)];
        row->Show("Own", int64_t(guild.guildId) == Guild::record().guildId);
        row->SetPicture("ImageFlag", War::Instance()->GetTyConsoritiaFlagRes(guild.guildId));
        row->SetText("LabelName", text(guild.name));
        row->SetText("LabelScore", std::to_string(guild.forts));
        row->SetText("LabelPoints", formatText(GetTextInfo(TextPoints), guild.score));
        row->SetText("LabelPos", std::to_string(rank + 1));
    }
    setText("CanvasResult.PayLabel", "");
    m_paid = false;
    showButtons(false);
    War::Instance()->MyRequestTerritoryTime();
    playBounce(get("CanvasResult"));
}

void TerritoryResultFrame::Refresh() {
    const MSG_RESP_TERRITORY_TIME& time = War::Instance()->time();
    if (!IsShow() || time.phase == War::Fights) return;
    setText("CanvasResult.PayLabel", time.reward ? formatText(GetTextInfo(TextTrunks), time.reward)
                                     : m_paid    ? GetTextInfo(Texts::PlaceHasPaid)
                                                 : GetTextInfo(TextCameLater));
    m_paid |= time.reward > 0;
    showButtons(time.reward > 0);
}

void TerritoryResultFrame::showButtons(bool waits) {
    constexpr float alone = 220, besideTheOther = 110;
    show("CanvasResult.BtnTake", waits);
    placeFromStart(get("CanvasResult.BtnExit"), waits ? besideTheOther : alone);
}
