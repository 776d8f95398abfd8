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
constexpr int Cells = 6;     // cells in base/swap.xml
enum : uint32_t { TextHowOften = 2207 };
}  // namespace

void showSwapped(D_Canvas* cell, const Goods& goods, SwapSide side, BaseFrame* frame) {
    showReward(cell, goods, frame);
    const bool isEnough = side == SwapSide::Reward || PlayerFestival::IsEnoughCoin(goods);
    cell->Find<D_Label>("Num")->SetColor(enoughColor(isEnough));
}

float showSwap(D_Canvas* canvas, const FestivalExchange& exchange, BaseFrame* frame) {
    constexpr float firstCell = 14, cellWidth = 92, beforeArrow = 2, arrowWidth = 54;  // with their gaps
    int used = 0;
    float x = firstCell;
    const auto add = [&](const Goods& goods, SwapSide side) {
        if (used == Cells) return;
        auto* cell = canvas->Find<D_Canvas>(formatText("ItemCanvas%d", ++used));
        placeFromStart(cell, x);
        showSwapped(cell, goods, side, frame);
        x += cellWidth;
    };
    for (const Goods& cost : PlayerFestival::filled(exchange.costs)) add(cost, SwapSide::Cost);
    x += beforeArrow;
    placeFromStart(canvas->Find("ImgArrow"), x);
    x += arrowWidth;
    for (const Goods& reward : PlayerFestival::filled(exchange.rewards)) add(reward, SwapSide::Reward);
    while (used < Cells) canvas->Show(formatText("ItemCanvas%d", ++used), false);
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

// The player's resources, his space for the rewards, and the swap's own limit decide.
int FestExchangePopFrame::mostSwaps() const {
    const FestivalExchange* exchange = playerFestivals->GetFestivalExchange(m_festival, m_exchange);
    if (!exchange) return 0;
    int64_t most = UINT16_MAX;  // the request can't contain a larger number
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
    const int most = mostSwaps();
    m_count.start(most, std::min(most, 1));  // 0 if no swap is possible
}
