#include "Classes/UI/Festivals/FestExchangePopFrame.h"

#include <algorithm>

#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Festivals/FestivalFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
constexpr int HeldStep = 5;  // how much the number changes at a time while a button is held
constexpr size_t Cells = 6;
enum : uint32_t { TextHowOften = 2207 };
}  // namespace

void showSwapped(D_Canvas* cell, const Goods& goods, bool isReward, BaseFrame* frame) {
    showReward(cell, goods, frame);
    cell->Find<D_Label>("Num")->SetColor(enoughColor(isReward || PlayerFestival::IsEnoughCoin(goods)));
}

float showSwap(D_Canvas* canvas, const FestivalExchange& exchange, BaseFrame* frame) {
    constexpr float first = 14, step = 92, toArrow = 94, fromArrow = 54;
    size_t used = 0;
    float x = first;
    const auto next = [&](const Goods& goods, bool isReward) {
        if (used == Cells) return;
        auto* cell = canvas->Find<D_Canvas>(formatText("ItemCanvas%d", int(++used)));
        placeFromStart(cell, x);
        showSwapped(cell, goods, isReward, frame);
        x += step;
    };
    for (const Goods& cost : PlayerFestival::filled(exchange.costs)) next(cost, false);
    x += toArrow - step;
    placeFromStart(canvas->Find("ImgArrow"), x);
    x += fromArrow;
    for (const Goods& reward : PlayerFestival::filled(exchange.rewards)) next(reward, true);
    while (used < Cells) canvas->Show(formatText("ItemCanvas%d", int(++used)), false);
    return x;
}

FestExchangePopFrame::FestExchangePopFrame() : BaseFrame("FestExchangePop.xml") { m_bCenter = true; }

void FestExchangePopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    m_count.init(this, get<D_Canvas>("PopFrame.CanvasMain"), [] {});
    m_count.setHoldStep(HeldStep);
    onClick("PopFrame.CloseImg", [this] { Close(); });
    onClick("PopFrame.CanvasMain.ComfirmBtn", [this] {
        Close();
        playerFestivals->MyRequestFestivalExchange(m_festival, m_exchange, m_count.count(), {},
                                                   FestivalFrame::Instance());
    });
}

void FestExchangePopFrame::_setText() {
    BaseFrame::_setText();
    setText("PopFrame.TitleLabel", Texts::OneMoment);
    setText("PopFrame.CanvasMain.ExchangeTitle", TextHowOften);
    setText("PopFrame.CanvasMain.ComfirmBtn.Label", Texts::Swap);
}

// The number of swaps for which the player has enough resources, enough space for the rewards, and which the
// limit allows.
int FestExchangePopFrame::most() const {
    const FestivalExchange* exchange = playerFestivals->GetFestivalExchange(m_festival, m_exchange);
    int64_t most = UINT16_MAX;
    if (!exchange) return 0;
    for (const Goods& cost : PlayerFestival::filled(exchange->costs))
        most = std::min(most, PlayerFestival::GetFestivalResNum(cost) / cost.amount);
    for (const Goods& reward : PlayerFestival::filled(exchange->rewards))
        if (const int64_t room = PlayerFestival::roomFor(reward); room >= 0)
            most = std::min(most, room / reward.amount);
    if (exchange->limit)
        most = std::min<int64_t>(
            most, exchange->limit - playerFestivals->GetFestivalExchangeNum(m_festival, m_exchange));
    return int(std::max<int64_t>(most, 0));
}

void FestExchangePopFrame::Show(int festival, int exchange) {
    const FestivalExchange* swap = playerFestivals->GetFestivalExchange(festival, exchange);
    if (!swap) return;
    m_festival = festival;
    m_exchange = exchange;
    Show();
    auto* goods = get<D_Canvas>("PopFrame.Goods");
    showSwap(goods, *swap, this);
    centerRewards(goods);
    const int most = this->most();
    m_count.start(most, std::min(most, 1));
}
