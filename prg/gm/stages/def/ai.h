// What a stage tells the machines' pilots.
#pragma once

struct AI {};
