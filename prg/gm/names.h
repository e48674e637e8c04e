// What the display calls machines, field units and targets.
#pragma once

// The cells of the sheet of names, four to a row, and after them the names that depend on the player's side.
// clang-format off
enum class NAME {
    unknown, friendry, tav_st,  jow_st,
    buq_st,  vk_st,    zn_st,   vix_st,
    yix_st,  kwo_st,   yw1_st,  yw2_st,
    yub_st,  pux_st,   toz_st,  kux_st,
    fik_st,  qov_st,   wuf_st,  jip_st,
    heb_st,  kib_st,   vok_st,  huv_st,
    sov_st,  vux_st,   spare,   yoz_st,
    je2_st,  huw_st,   qu1_st,  xo1_st,
    veq_st,  dwi_st,   yaz_st,  rux_st,
    target,  c108_st,  c109_st, enemy,
    defend,

    vure, vorx,         // A unit of QUIR or of VORX: friendly or an enemy.
    vure_def, vorx_def, // An object of theirs: to be defended, or a target.
    pelvoro,            // VORX's tank, which only its enemies call by its name.
};
// clang-format on
