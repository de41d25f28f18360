// Names and terms that recognisers misspell or split, in their proper spelling. Terms are separated by "|" and by
// line breaks. A name made only of ordinary words rewrites that phrase wherever it is said, so add one with care.

export const DESIGN = `
  Comme des Garçons | Number (N)ine | TheSoloIst | C.P. Company | Arc'teryx | A-COLD-WALL | Y/Project
  Acne Studios | The Row | Stone Island | Balenciaga | Bottega Veneta | Maison Margiela | Margiela | Miu Miu | Prada
  Gucci | Chanel | Dior | Hermès | Louis Vuitton | Saint Laurent | Yves Saint Laurent | Givenchy | Loewe | Celine
  Fendi | Versace | Valentino | Burberry | Balmain | Lanvin | Schiaparelli | Jacquemus | Vetements | Moncler
  Moschino | Missoni | Ferragamo | Giorgio Armani | Dolce & Gabbana | Brunello Cucinelli | Loro Piana | Zegna
  Jil Sander | Helmut Lang | Raf Simons | Rick Owens | Yohji Yamamoto | Issey Miyake | Junya Watanabe | Kenzo
  Sacai | Visvim | Kapital | Auralee | Ann Demeulemeester | Dries Van Noten | Haider Ackermann | Alexander McQueen
  Vivienne Westwood | Stella McCartney | JW Anderson | Thom Browne | Tom Ford | Marc Jacobs | Ralph Lauren
  Calvin Klein | Proenza Schouler | Jean Paul Gaultier | Mugler | Courrèges | Paco Rabanne | Alaïa | Lemaire
  Isabel Marant | Maison Kitsuné | Walter Van Beirendonck | Kiko Kostadinov | Craig Green
  Martine Rose | Wales Bonner | Simone Rocha | Aimé Leon Dore | Stüssy | Carhartt | Uniqlo | Salomon | Birkenstock
  Dr. Martens | Onitsuka Tiger | Eckhaus Latta | Telfar | Khaite | Totême | Nanushka | Coperni | Ottolinger
  Guidi | Boris Bidjan Saberi | Carol Christian Poell | Rei Kawakubo | Martin Margiela
  Miuccia Prada | Demna Gvasalia | Virgil Abloh | Phoebe Philo | Hedi Slimane | Karl Lagerfeld | John Galliano
  Jonathan Anderson | Matthieu Blazy | Alessandro Michele | Pierpaolo Piccioli | Nicolas Ghesquière | Riccardo Tisci
  Maria Grazia Chiuri | Anthony Vaccarello | Olivier Rousteing | Glenn Martens | Jun Takahashi | Takahiro Miyashita
  Chitose Abe | Hiroshi Fujiwara | Errolson Hugh | Massimo Osti | Jerry Lorenzo | Elie Saab | Zuhair Murad
  Iris van Herpen | Hussein Chalayan
  Net-a-Porter | LN-CC | AnOther | 032c | SSENSE | Dover Street Market | Business of Fashion | Grailed
  Harper's Bazaar | Women's Wear Daily | Highsnobiety | Hypebeast | SHOWstudio | Farfetch | Mytheresa | Mr Porter
  Selfridges | Bergdorf Goodman | Vestiaire Collective | Depop | Pitti Uomo | Paris Fashion Week | Milan Fashion Week
  London Fashion Week | New York Fashion Week | Juergen Teller
  haute couture | prêt-à-porter | atelier | silhouette | drape | patternmaking | toile | moodboard | lookbook
  colourway | capsule | archive | deadstock | selvedge | jacquard | gabardine | organza | taffeta | shearling`;

export const AI = `
  OpenAI | Anthropic | Claude | ChatGPT | GPT-4 | GPT-5 | Gemini | DeepMind | Google DeepMind | Meta AI | Llama
  Mistral | Mixtral | Qwen | DeepSeek | Kimi | Grok | xAI | Perplexity | Cohere | Hugging Face | Stability AI
  Midjourney | Stable Diffusion | Flux | Runway | Pika | Sora | Veo | ElevenLabs | HeyGen | Whisper | Groq | Cerebras | NVIDIA
  CUDA | TensorRT | PyTorch | TensorFlow | JAX | Keras | scikit-learn | LangChain | LlamaIndex | Ollama | vLLM
  ComfyUI | ControlNet | Automatic1111 | Cursor | Copilot | GitHub Copilot | Replit | Vercel | Supabase | Pinecone
  Weaviate | Chroma | Qdrant | transformer | attention | embedding | embeddings | tokenizer | tokenization
  inference | fine-tuning | LoRA | QLoRA | quantization | quantisation | diffusion | latent | checkpoint
  hallucination | prompt engineering | chain of thought | retrieval augmented generation | RAG | vector database
  context window | temperature | top-p | logits | logprob | multimodal | zero-shot | few-shot | benchmark | eval
  evals | agentic | guardrails | distillation | backpropagation | gradient descent | overfitting
  reinforcement learning | RLHF | DPO | MoE | mixture of experts | parameter count`;
