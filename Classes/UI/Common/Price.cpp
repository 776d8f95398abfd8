#include "Classes/UI/Common/Price.h"

#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"

bool showPrice(D_Canvas* canvas, const Goods& price) {
    // A price of 0 can always be paid; `IsPlayerTypeResEnough` would take it for 1.
    const bool enough = price.amount <= 0 || IsPlayerTypeResEnough(&price);
    canvas->setVisible(true);
    // Prices show the resource's small sign: the heap of it that rewards show would be too small here.
    const std::string sign = GetResIco(kindOfResource(price.type));
    canvas->SetPicture("Icon", sign.empty() ? pictureOf(price).icon : sign);
    canvas->SetText("Num", amountText(price.amount));
    canvas->Find<D_Label>("Num")->SetColor(enoughColor(enough));
    return enough;
}

const char* coinsOrDew(int currency) {
    return currency == PayMoney ? "ui/res/PlayerRes/coins.png" : "ui/res/PlayerRes/dew.png";
}
