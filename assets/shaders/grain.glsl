#ifdef FINE
// Less than a step of colour, another for each pixel: slow changes of dark colours then show no bands.
float Grain() { return (fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5) / 255.0; }
#else
float Grain() { return 0.0; }
#endif
