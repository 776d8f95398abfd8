#include "Classes/UI/GuildBoss/ProtectorSign.h"

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"

void showProtector(D_Canvas* canvas, const std::vector<const Hero*>& heroes) {
    const ProtectorData guardian = GameInstanceManager::GetProtectorData(heroes);
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(guardian.race));
    canvas->Find<D_Image>("ImgBkg")->SetGray(!guardian);
    canvas->Show("Info", guardian && camp);
    if (!guardian || !camp) return;
    canvas->SetPicture("Info.Img", camp->Icon_s);
    canvas->SetText("Info.Num", levelTextApart(guardian.level));
}
